import { vi } from 'vitest';
import { settled } from './settled';

interface Request {
  name: string;
  sent: unknown[];
  settle: (reply: unknown) => Promise<void>;
}

/** The requests that wait for their answers, oldest first. */
export let asked: Request[] = [];

/** From now on each request to the platform waits until the test answers it. */
export function slowPlatform(): void {
  asked = [];
  window.BexaroPlatform = new Proxy({}, { get: (_, name) => ask(String(name)) }) as Window['BexaroPlatform'];
}

function ask(name: string) {
  return (...sent: unknown[]) =>
    new Promise((resolve, reject) => {
      const settle = async (reply: unknown) => {
        asked = asked.filter((request) => request.settle !== settle);
        if (reply instanceof Error) reject(reply);
        else resolve(reply);
        await settled();
      };
      asked.push({ name, sent, settle });
    });
}

/** Answers the oldest request of that name, and gives what it sent. */
export async function answer(name: string, reply: unknown): Promise<unknown[] | undefined> {
  const request = await vi.waitUntil(() => asked.find((one) => one.name === name));
  await request.settle(reply);
  return request.sent;
}
