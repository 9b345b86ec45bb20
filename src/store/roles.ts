import { addressing } from './addressing';
import type { Role } from './app-state';
import { state } from './live-state';

/** What each role may do. Every restricted control asks `canDo` and nothing else. */
const ROLE_PERMISSIONS: Record<string, Role[]> = {
  openAdminPanel: ['admin'],
  previewAsUser: ['admin'],
  viewAuditLog: ['admin'],
  useChat: ['admin', 'user'],
  manageOwnData: ['admin', 'user'],
  exportOwnData: ['admin', 'user'],
};

/** The platform's role names in the app's three. */
const ROLES = new Map<unknown, Role>([
  ['client', 'user'],
  ['leader', 'user'],
  ['user', 'user'],
  ['owner', 'admin'],
  ['admin', 'admin'],
]);

export function normalizeRole(role: unknown): Role {
  return ROLES.get(role) ?? 'guest';
}

/** Some accounts are for other programs of the platform; whoever signs in with one stays a guest here. */
export function canUseApp(role: unknown): boolean {
  return normalizeRole(role) !== 'guest';
}

export function isGuest(): boolean {
  return (state.role || 'guest') === 'guest';
}

/** The role by which the app shows itself: an administrator may look at it as an ordinary user does. */
export function shownRole(own: unknown = state.role): Role {
  const role = normalizeRole(own);
  return role === 'admin' && state.settings.adminPreviewAsUser ? 'user' : role;
}

export function canDo(action: string, role?: unknown): boolean {
  const allowed = Object.hasOwn(ROLE_PERMISSIONS, action) ? ROLE_PERMISSIONS[action] : undefined;
  return allowed?.includes(normalizeRole(role ?? state.role)) ?? false;
}

export function userPermissions(role?: unknown): string[] {
  return Object.keys(ROLE_PERMISSIONS).filter((action) => canDo(action, role));
}

/** The key of the home screen's welcome title. */
export function greetingKey(): 'guestWelcome' | 'welcomeTitle' | 'welcomeTitleOwner' {
  if (isGuest()) return 'guestWelcome';
  return addressing.isOwnerAccount(state.userEmail) ? 'welcomeTitleOwner' : 'welcomeTitle';
}
