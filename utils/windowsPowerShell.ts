import { win32 } from 'node:path';
import { findFile, type SystemTools } from '../core/systemTools';

/** The path of Windows PowerShell. A 32-bit process sees the system folder under another name. */
export async function resolveWindowsPowerShellPath(
  { exists }: Pick<SystemTools, 'exists'>,
  env = process.env,
): Promise<string> {
  const root = env.SystemRoot || env.windir || 'C:\\Windows';
  const places = ['System32', 'Sysnative', 'SysWOW64'].map((folder) =>
    win32.join(root, folder, 'WindowsPowerShell', 'v1.0', 'powershell.exe'),
  );
  return (await findFile(places, exists)) ?? 'powershell.exe';
}
