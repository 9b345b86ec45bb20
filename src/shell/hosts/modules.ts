import type { AnyRecord } from '../../util/record';

/** What the house asks of the modules that draw their own rooms and screens. */

export interface SupportModule {
  render(place: HTMLElement): void;
  showList(): void;
  /** How many tickets wait for the user and are unread. */
  unreadCount(): number;
}

export interface ExpertsModule {
  render(place: HTMLElement): void;
  showMain(): void;
}

/** Its parts may be missing; what isn't loaded yet fails. */
export interface SkillsModule {
  requestCreation?(client: unknown, description: string): Promise<AnyRecord>;
  /** The definitions of the catalogue. */
  all?(): unknown[];
  renderFoundry?(place: HTMLElement, client: unknown, texts: Record<string, string>): void;
  renderList?(place: HTMLElement, client: unknown, options?: { liveStatus?: (key: string) => string | null }): void;
  /** How many skills the account has, as of the last time they were read. */
  installedCount?(): number;
  /** Whether the account's own skills have been read. */
  liveFetched?(): boolean;
  liveStatus?(key: string): string | null;
  fetchLiveInstalled?(client: unknown): Promise<{ available: boolean; installed: unknown[] }>;
}

export interface IntegrationsModule {
  SERVICES: readonly { id: string; name: string }[];
  /** As of the last refresh. */
  serviceState(service: { id: string }): { status: string } | undefined;
  refresh(): Promise<unknown>;
  showList(): void;
  renderCentre(place: HTMLElement): void;
}

export interface SignEngine {
  /** The adopted sign map; nothing before one is. */
  map?: unknown;
  loadMap(address: string): Promise<{ ok: boolean }>;
  renderSignList(place: HTMLElement): { ok: boolean; summary?: SignSummary };
}

export interface SignSummary {
  recordedSigns: number;
  totalSigns: number;
  recordedSpeech: number;
  totalSpeech: number;
}
