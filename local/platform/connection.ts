import type { Socket } from 'node:net';

const LOOPBACK = ['127.0.0.1', '::1'];

/** Whether a request comes from the machine on which the server runs: there both ends have one address. */
export function isFromHere({ remoteAddress, localAddress }: Socket): boolean {
  return remoteAddress !== undefined && remoteAddress === localAddress;
}

/** The hosts under which this request has surely reached the server. What it says in `Host` may be any. */
export function ownHosts({ localAddress = '', localPort }: Socket): string[] {
  const address = localAddress.replace(/^::ffff:/, '');
  const names = LOOPBACK.includes(address) ? ['localhost', ...LOOPBACK] : [address];
  return names.map((name) => `${name.includes(':') ? `[${name}]` : name}:${localPort}`);
}
