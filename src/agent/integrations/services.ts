import type { TextKey } from '../../shell/strings';

/** How the platform tells of a service, and so where its state is read. */
export type IntegrationService = { id: string; name: string; icon: string; descKey: TextKey } & (
  | GoogleService
  /** A way to sign in that the platform may not offer yet. */
  | { platform: 'oauth-pending'; pr: string }
  | { platform: 'social-links'; provider: string }
  | { platform: 'connections'; provider: string }
  /** Nothing can connect it. */
  | { platform: 'none'; missingKey: TextKey }
);

/** What the user can allow the platform to do at Google. */
interface GoogleService {
  platform: 'google';
  needs: string[];
  /** What is asked for in one consent. */
  connectNeed: string;
  /** What is asked for in a consent of its own. */
  extraNeed?: string;
}

/** The outside services, in the order in which they are shown. */
export const SERVICES: readonly IntegrationService[] = [
  {
    id: 'drive',
    name: 'Google Drive',
    icon: '▤',
    descKey: 'intDriveDesc',
    platform: 'google',
    needs: ['drive.app'],
    connectNeed: 'drive.app',
  },
  {
    id: 'calendar',
    name: 'Google Calendar',
    icon: '◷',
    descKey: 'intCalendarDesc',
    platform: 'google',
    needs: ['calendar.read', 'calendar.write'],
    connectNeed: 'calendar.read,calendar.write',
  },
  {
    id: 'gmail',
    name: 'Gmail',
    icon: '✉',
    descKey: 'intGmailDesc',
    platform: 'google',
    needs: ['gmail.read', 'gmail.write'],
    connectNeed: 'gmail.read,gmail.write',
    extraNeed: 'gmail.send',
  },
  { id: 'github', name: 'GitHub', icon: 'GH', descKey: 'intGithubDesc', platform: 'oauth-pending', pr: '#93' },
  {
    id: 'facebook',
    name: 'Facebook',
    icon: 'f',
    descKey: 'intFacebookDesc',
    platform: 'social-links',
    provider: 'facebook',
  },
  {
    id: 'instagram',
    name: 'Instagram',
    icon: '◎',
    descKey: 'intInstagramDesc',
    platform: 'social-links',
    provider: 'instagram',
  },
  {
    id: 'notion',
    name: 'Notion',
    icon: 'N',
    descKey: 'intNotionDesc',
    platform: 'none',
    missingKey: 'intMissingNotion',
  },
  {
    id: 'telegram',
    name: 'Telegram',
    icon: '✈',
    descKey: 'intTelegramDesc',
    platform: 'connections',
    provider: 'telegram',
  },
  {
    id: 'whatsapp',
    name: 'WhatsApp Business',
    icon: '☏',
    descKey: 'intWhatsappDesc',
    platform: 'social-links',
    provider: 'whatsapp',
  },
  {
    id: 'youtube',
    name: 'YouTube',
    icon: '▶',
    descKey: 'intYoutubeDesc',
    platform: 'social-links',
    provider: 'youtube',
  },
  {
    id: 'm365',
    name: 'Microsoft 365',
    icon: '▦',
    descKey: 'intM365Desc',
    platform: 'none',
    missingKey: 'intMissingM365',
  },
];

/** The name of the service that a consent at Google is for. */
export function serviceOfNeed(need: string): string {
  const [first = ''] = need.split(',');
  const holder = SERVICES.find((each) => each.platform === 'google' && [...each.needs, each.extraNeed].includes(first));
  return holder?.name ?? 'Google';
}

const NEED_LABELS = new Map([
  ['drive.app', 'ملفات Drive التي أنشأها التطبيق'],
  ['calendar.read', 'قراءة التقويم'],
  ['calendar.write', 'إنشاء المواعيد في التقويم'],
  ['gmail.read', 'قراءة البريد (Gmail)'],
  ['gmail.write', 'إنشاء مسودات البريد (Gmail)'],
  ['gmail.send', 'إرسال البريد (Gmail)'],
  ['sheets.read', 'قراءة جداول Sheets'],
]);

/** What a consent at Google allows; Arabic in both languages. */
export function needLabel(need: string): string {
  return NEED_LABELS.get(need) ?? need;
}
