import { spawn } from 'node:child_process';
import { inProject } from './project.mjs';

const hasGroups = process.platform !== 'win32';
const ignore = () => {};

/**
 * Starts a program that prepares the console, which may take minutes. It goes on when the terminal is lost, since a server
 * is often prepared over a connection that breaks. Otherwise it ends with this process: what it leaves half done would be
 * in the way of the next start, and so would the program itself.
 */
export function startStep(program, args, options) {
  const child = spawn(program, args, { cwd: inProject(), detached: hasGroups, ...options });
  function end() {
    // npm survives all gentler signals.
    if (child.exitCode === null) process.kill(hasGroups ? -child.pid : child.pid, 'SIGKILL');
    child.once('close', () => process.exit(1));
  }
  const answers = { SIGHUP: ignore, SIGINT: end, SIGTERM: end };
  for (const [signal, answer] of Object.entries(answers)) process.on(signal, answer);
  child.once('close', () => {
    for (const [signal, answer] of Object.entries(answers)) process.off(signal, answer);
  });
  return child;
}
