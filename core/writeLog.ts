import { appLog, LOG_LEVELS } from './log';

/** Writes a page's line to the shell's log. Levels are named in capitals; any other name writes nothing. */
export function writeLog(level: string | { level?: string } | undefined, message: unknown, extra?: unknown): true {
  const name = (typeof level === 'string' ? level : level?.level) ?? 'INFO';
  const known = LOG_LEVELS.find((candidate) => candidate.toUpperCase() === name);
  // The page's text is an argument and not the format, so a "%s" in it stays as it is.
  if (known) appLog[known]('%s', message, ...(extra === undefined ? [] : [extra]));
  return true;
}
