import type { KidsAppointment, KidsAppointments } from '../../../src/platform/endpoints/household';
import { type Feature, get, post, remove } from '../feature';
import { clock, day, needed, optional, readFields, trimmed } from '../fields';
import { table } from '../records';
import { automations, newAutomation } from './automations';

const appointments = table<KidsAppointment & { reminderId?: string }>('kids-appointments');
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
      const reminder = newAutomation({ action: 'chat_reminder', kind: 'once', runAt, note });
      appointment.reminderId = mine(automations).add(reminder).id;
    }
    return { appointment, reminderCreated };
  }),
  remove(`${path}/:id`, ({ mine, param }) => {
    const { id, reminderId } = mine(appointments).get(param('id'));
    // The user may have deleted it already.
    if (
      mine(automations)
        .all()
        .some((automation) => automation.id === reminderId)
    )
      mine(automations).remove(reminderId);
    mine(appointments).remove(id);
  }),
];
