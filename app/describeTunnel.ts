import { hostname } from 'node:os';

/** Says how the printed address opens on another computer. Whoever has lost the connection needs that anew. */
export function describeTunnel(address: string): string {
  const { port } = new URL(address);
  return `On another computer, run this there first: ssh -L ${port}:127.0.0.1:${port} ${hostname()}`;
}
