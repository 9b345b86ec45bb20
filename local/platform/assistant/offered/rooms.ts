import type { UserAsset, UserAssetsReply } from '../../../../src/platform/endpoints/assets';
import type {
  DyeMix,
  HairColor,
  ProfessionPrompt,
  ProfessionStudy,
} from '../../../../src/platform/endpoints/profession';
import { oneSpelling } from '../../../../src/util/spelling';
import { ammanDay } from '../../../../src/util/time';
import { dateInFigures } from '../deeds/wording';
import type { Question } from '../question';
import type { Told } from '../told';
import type { OfferedAnswer } from './offered';
import { asking, proposing } from './prepared';

/** What the rooms of account, hairdresser and technician ask the assistant. All of it is about the account's own records. */
export const rooms = {
  assetsAskChat: assets,
  hairAskColor: hairColor,
  hairAskMix: dyeMix,
};

const standing = asking(
  'تمام. وليبقى ذلك في كل محادثة، اكتبه في تعليماتك.',
  'All right. To make it last, write it in your instructions.',
  { offers: [proposing('افتح غرفة التعليمات', 'open room instructions')] },
);

/** The examples of the instructions room, which stand in one text. */
export const instructions: [sentence: string, answer: OfferedAnswer][] = [
  ...['نادِني باسمي الأول', 'اختصر ردودك', 'اكتب الأسعار بالدينار'],
  ...['Call me by my first name', 'Keep your replies short', 'Write prices in dinars'],
].map((sentence) => [sentence, standing]);

const NEEDS_ACCOUNT: Told = {
  words: { ar: 'سجّل الدخول، فأنظر في سجلاتك.', en: 'Sign in, and I look into your records.' },
};

async function assets({ hands }: Question): Promise<Told> {
  if (!hands) return NEEDS_ACCOUNT;
  const { assets } = await hands.read<UserAssetsReply>('/api/vorla/user-assets');
  if (!assets.length)
    return {
      words: {
        ar: 'لم تسجّل ممتلكات بعد. سجّلها في غرفة الحساب.',
        en: 'You have saved no assets yet. Add them in the account room.',
      },
      offers: [proposing('افتح غرفة الحساب', 'open room account')],
    };
  const rows = (lang: 'ar' | 'en') => assets.map((asset) => `• ${asset.name}${expiry(asset)[lang]}`).join('\n');
  return { result: { ar: `ممتلكاتك وسجلاتك:\n${rows('ar')}`, en: `Your assets and registers:\n${rows('en')}` } };
}

function expiry({ expiryDate, status }: UserAsset) {
  if (!expiryDate) return { ar: '', en: '' };
  const day = dateInFigures(expiryDate, ammanDay());
  return status === 'expired'
    ? { ar: `: انتهت في ${day}`, en: `: expired on ${day}` }
    : { ar: `: تنتهي في ${day}`, en: `: expires on ${day}` };
}

async function hairColor({ hands }: Question, name = ''): Promise<Told> {
  const { colors } = (await hands?.read<{ colors: HairColor[] }>('/api/vorla/hair-tools/colors')) ?? { colors: [] };
  const color = named(colors, name);
  return color ? formula(color.name, color.hex, color.note) : notNoted(name);
}

async function dyeMix({ hands }: Question, name = ''): Promise<Told> {
  const { mixes } = (await hands?.read<{ mixes: DyeMix[] }>('/api/vorla/hair-tools/mixes')) ?? { mixes: [] };
  const mix = named(mixes, name);
  return mix ? formula(mix.name, mix.formula, mix.note) : notNoted(name);
}

function named<Row extends { name: string }>(rows: Row[], name: string): Row | undefined {
  return rows.find((row) => oneSpelling(row.name) === oneSpelling(name));
}

/** The formula is written from left to right in both languages. */
function formula(name: string, written: string, note: string): Told {
  const known = `${name}: \u2066${written}\u2069`;
  return {
    result: {
      ar: [known, note && `ملاحظتك: ${note}`].filter(Boolean).join('\n'),
      en: [known, note && `Your note: ${note}`].filter(Boolean).join('\n'),
    },
  };
}

function notNoted(name: string): Told {
  return {
    words: {
      ar: `«${name}» ليس في دفترك، ولا أعرف غير ما كتبته فيه.`,
      en: `“${name}” is not in your notes, and I know only what you wrote there.`,
    },
  };
}

/** "Mobile phone repair technician: …" asks about one's own trade. */
export const ownTrade: OfferedAnswer = async ({ hands }) => {
  if (!hands) return NEEDS_ACCOUNT;
  const { profession, items, progress } = await hands.read<ProfessionStudy>('/api/vorla/profession-study');
  const { prompts } = await hands.read<{ prompts: ProfessionPrompt[] }>('/api/vorla/profession-actions');
  const rows = (lang: 'ar' | 'en') =>
    items.map((item) => `${progress.done.includes(item.id) ? '✓' : '•'} ${item[lang]}`).join('\n');
  const done = `${progress.doneCount}/${progress.total}`;
  return {
    result: {
      ar: `مهنتك: ${profession}. أنجزت من التعلّم ${done}:\n${rows('ar')}\nوأكتب لك:`,
      en: `Your profession: ${profession}. Learned ${done}:\n${rows('en')}\nI can write for you:`,
    },
    offers: prompts.map(({ ar, en }) => proposing(ar, en)),
  };
};
