/*
 * Lists, creates and deletes the account's buttons; deletion takes the id that the list gives.
 */
import type { CustomButton, Owned } from '../../store/app-state';
import { path } from '../path';
import { post, readList, remove } from '../request';

/** The user's own buttons in the conversation. */
export const buttons = {
  fetchCustomButtons: () => readList<PlatformButton>('/api/buttons', 'buttons'),
  // A missing action is sent as an empty object, not left out.
  createCustomButton: (name: string, action: CustomButton['action']) =>
    post<{ button: PlatformButton; id?: string }>('/api/buttons', { name, action: action ?? {} }),
  deleteCustomButton: (id: string) => remove(path`/api/buttons/${id || ''}`),
};

export type PlatformButton = Omit<CustomButton, keyof Owned>;
