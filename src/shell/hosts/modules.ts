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
