/*
 * Draws the icons of the page from one shared sheet of SVG symbols. A table gives each name its
 * Lucide shapes; `addIconSymbols` turns the table into symbols, and `icon` only refers to one of
 * them by id. An icon therefore stays empty until the sheet is in the page. Names that share a
 * picture, such as `add` and `attach`, get a symbol each, so one can change without the other.
 */
import { html, type TemplateResult } from 'lit-html';
import {
  Archive,
  ArrowDown,
  ArrowRight,
  ArrowUp,
  Bell,
  Bot,
  Brain,
  CalendarDays,
  Carrot,
  ChevronDown,
  ChevronLeft,
  CircleUserRound,
  Clock,
  Ellipsis,
  Eye,
  EyeOff,
  FlaskConical,
  Folder,
  Globe,
  GraduationCap,
  Hourglass,
  House,
  type IconNode,
  Image,
  Languages,
  LayoutGrid,
  Library,
  LifeBuoy,
  ListChecks,
  Mail,
  Maximize2,
  Megaphone,
  Menu,
  MessageCircle,
  MessagesSquare,
  Mic,
  Minimize2,
  Newspaper,
  Notebook,
  NotebookText,
  PenLine,
  PersonStanding,
  Phone,
  Pin,
  Plane,
  Plug,
  Plus,
  Podcast,
  Printer,
  RefreshCw,
  Scale,
  Settings,
  Shield,
  Smartphone,
  SquarePen,
  Sun,
  Target,
  Trash2,
  Users,
  Volume2,
  VolumeX,
  Wrench,
  X,
} from 'lucide';

/** The icons of the page, by what they stand for. */
const icons = {
  about: CircleUserRound,
  access: PersonStanding,
  account: CircleUserRound,
  add: Plus,
  alerts: Bell,
  apps: Plug,
  appointments: CalendarDays,
  approvals: Scale,
  archive: Archive,
  attach: Plus,
  back: ArrowRight,
  call: Phone,
  carrot: Carrot,
  chat: MessageCircle,
  chats: MessagesSquare,
  close: X,
  cycle: RefreshCw,
  daily: Sun,
  device: Smartphone,
  down: ChevronDown,
  experts: Users,
  files: Folder,
  forward: ChevronLeft,
  fullscreen: Maximize2,
  goals: Target,
  guide: NotebookText,
  hide: EyeOff,
  house: House,
  integrations: Plug,
  language: Languages,
  latest: ArrowDown,
  learning: GraduationCap,
  library: Library,
  listen: Volume2,
  log: Clock,
  mail: Mail,
  megaphone: Megaphone,
  memory: Brain,
  menu: Menu,
  mic: Mic,
  model: Bot,
  more: Ellipsis,
  muted: VolumeX,
  newChat: SquarePen,
  news: Newspaper,
  notebook: Notebook,
  pen: PenLine,
  photos: Image,
  play: Podcast,
  print: Printer,
  privacy: Shield,
  public: Globe,
  queue: Hourglass,
  reminder: Bell,
  restore: Minimize2,
  send: ArrowUp,
  settings: Settings,
  show: Eye,
  support: LifeBuoy,
  tasks: ListChecks,
  trash: Trash2,
  travel: Plane,
  usage: FlaskConical,
  wall: Pin,
  workshop: Wrench,
  workspace: LayoutGrid,
} satisfies Record<string, IconNode>;

/**
 * `satisfies` checks the shapes but keeps the exact keys, so a name that the table lacks fails to
 * compile.
 */
export type IconName = keyof typeof icons;

/**
 * Elements made without this namespace would be unknown HTML ones, and nothing would be drawn.
 */
const SVG = 'http://www.w3.org/2000/svg';

/** An icon for a template. The page's own markup uses the same symbols: `<use href="#icon-menu">`. */
export function icon(name: IconName, look = ''): TemplateResult {
  // Hidden from screen readers: a button that holds nothing but an icon needs a label of its own.
  return html`<svg class="icon ${look}" aria-hidden="true"><use href="#icon-${name}"></use></svg>`;
}

/** Puts every icon into the page once, as a symbol that its uses refer to. */
export function addIconSymbols(): void {
  const sheet = document.createElementNS(SVG, 'svg');
  sheet.setAttribute('hidden', '');
  for (const [name, shapes] of Object.entries<IconNode>(icons)) {
    const symbol = sheet.appendChild(document.createElementNS(SVG, 'symbol'));
    // Must match the reference that `icon` builds: `menu` gives `icon-menu` in both.
    symbol.id = `icon-${name}`;
    // Lucide draws on a grid of 24 by 24; with it the symbol scales to whatever size its use has.
    symbol.setAttribute('viewBox', '0 0 24 24');
    for (const [tag, attributes] of shapes) {
      const shape = symbol.appendChild(document.createElementNS(SVG, tag));
      for (const [attribute, value] of Object.entries(attributes)) shape.setAttribute(attribute, String(value));
    }
  }
  // Added once it is filled. A second call would put every id into the page twice.
  document.body.append(sheet);
}
