import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { isRecord } from '../core/packagedConfig';

export type DebuggingConfig =
  { success: true; config: Record<string, unknown>; path: string } | { success: false; error: 'null' };

/** Reads the file on the user's desktop by which a developer asks for remote debugging. */
export async function readDebuggingConfig(desktopPath: string): Promise<DebuggingConfig> {
  const path = join(desktopPath, 'DebuggingJson.json');
  try {
    const config: unknown = JSON.parse(await readFile(path, 'utf8'));
    if (isRecord(config)) return { success: true, config, path };
  } catch {
    // Usually there is no file, and a damaged one switches nothing on.
  }
  return { success: false, error: 'null' };
}
