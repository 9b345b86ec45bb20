import { type Feature, get } from '../feature';

/** Who is behind the platform. */
export const aboutFeatures: Feature[] = [
  get<{ bio: string }>('/api/vorla/about-engineer', () => ({
    bio: 'هذه نسخة محلية من منصة بكسارو، يشغّلها مطوّر على جهازه للتجربة.',
  })),
];
