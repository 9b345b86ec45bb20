import type { KidsAppointment, KidsAppointments } from '../../../src/platform/endpoints/household';
import { removing } from '../collection';
import { type Feature, get, post } from '../feature';
import { clock, day, needed, optional, readFields, trimmed } from '../fields';
import { table } from '../records';
import { automations, newAutomation } from './automations';

const appointments = table<KidsAppointment>('kids-appointments');
const path = '/api/vorla/kids-appointments';

/** The children's appointments. One that is still to come, at a known time, gets a reminder. */
export const kidsFeatures: Feature[] = [
  get<KidsAppointments>(path, ({ mine }) => ({
    appointments: mine(appointments)
      .all()
      .sort((one, other) => `${one.date} ${one.time ?? ''}`.localeCompare(`${other.date} ${other.time ?? ''}`)),
  })),
  post<{ reminderCreated: boolean }>(path, ({ mine, body }) => {
    const appointment = mine(appointments).add(
      readFields(body, {
        childName: needed(trimmed(80)),
        title: needed(trimmed(120)),
        date: needed(day),
        time: optional(clock),
        note: optional(trimmed(500)),
      }),
    );
    const { childName, title, date, time } = appointment;
    const at = time ? Date.parse(`${date}T${time}+03:00`) : 0;
    const reminderCreated = at > Date.now();
    if (reminderCreated) {
      const runAt = new Date(at).toISOString();
      const note = `${childName}: ${title}`;
      mine(automations).add(newAutomation({ action: 'chat_reminder', kind: 'once', runAt, note }));
    }
    return { appointment, reminderCreated };
  }),
  removing({ table: appointments, path }),
];
