import { asText } from '../../util/text';
import { path } from '../path';
import { patch, post, read, readList, remove } from '../request';
import { DEFAULT_TIMEOUT_MS } from '../transport';

/** The outside services that the account is linked with, and those that it could be. */
export const connections = {
  authConfig: () => read<AuthConfigResponse>('/api/auth/config', DEFAULT_TIMEOUT_MS),

  googleStatus: () => read<GoogleStatusResponse>('/api/google/status', DEFAULT_TIMEOUT_MS),
  googleUnlink: (accountId: number) => remove(path`/api/google/accounts/${accountId}`, DEFAULT_TIMEOUT_MS),

  listConnections: () => read<ConnectionsResponse>('/api/connections', DEFAULT_TIMEOUT_MS),
  removeConnection: (provider: string) => remove(path`/api/connections/${provider}`, DEFAULT_TIMEOUT_MS),
  /** A connection is saved through a task, whose id the next operation takes. */
  createConnectTask: (provider: string) =>
    post<{ task: { id: number } }>('/api/tasks/connect', { provider: asText(provider) }),
  saveConnectionViaTask: (taskId: number, provider: string, values: Record<string, string>) =>
    post(path`/api/tasks/${taskId}/connect`, { provider: asText(provider), values: values ?? {} }),

  fetchLinkedProviders: () => readList<LinkedProvider>('/api/vorla/providers', 'providers'),
  setLinkedProviderEnabled: (id: string, enabled: boolean) =>
    patch(path`/api/vorla/providers/${id || ''}`, { enabled: Boolean(enabled) }),

  fetchSocialLinks: () => read<SocialLinksResponse>('/api/vorla/social-links'),
  setSocialNotifications: (platform: string, enabled: boolean) =>
    patch(path`/api/vorla/social-links/${platform || ''}/notifications`, { enabled: Boolean(enabled) }),
};

/** A provider without a flag offers no sign-in yet. */
export interface AuthConfigResponse {
  appName?: string;
  google?: boolean;
  facebook?: boolean;
  github?: boolean;
}

export interface GoogleStatusResponse {
  /** False when the platform reads no Google data at all. */
  enabled?: boolean;
  accounts: GoogleAccount[];
  needs: { key: string; available: boolean }[];
}

export interface GoogleAccount {
  id: number;
  email: string;
  /** The keys of what it may be used for. */
  needs: string[];
  lastUsedAt: string | null;
}

export interface ConnectionsResponse {
  providers: {
    provider: string;
    label: string;
    connected: boolean;
    saved: {
      /** The end of the stored secret. */
      hint: string;
      /** What was saved beside the secret. */
      fields: Record<string, string>;
      updatedAt: string;
    } | null;
    savedAt?: string | null;
  }[];
}

/** A language model's provider, whose key the platform keeps. */
export interface LinkedProvider {
  id: string;
  label: string;
  /** What it offers for nothing. */
  free: string;
  /** The last four characters of the key. */
  hint: string;
  enabled: boolean;
  state: 'ready' | 'disabled' | 'undecryptable' | 'missing';
}

export interface SocialLinksResponse {
  links: SocialLink[];
}

export interface SocialLink {
  platform: string;
  connected: boolean;
  configured: boolean;
  account: { page?: string; instagram?: string; connectedAt?: string } | null;
  /** What the user chose; on unless false. */
  notificationsEnabled?: boolean;
  /** Whether the platform can receive any. */
  notificationsAvailable: boolean;
  notifications: { title: string; at?: string; receivedAt?: string }[];
}
