import { spawnSync } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { canInstallDebianPackages, installBesideConsole, installDebianPackages } from './installDebianPackages';

const FONT_PACKAGE = 'fonts-wqy-microhei';
/** Tells that a start has tried to install the font. */
const MARK = 'dist/stamps/chinese font';

/**
 * Installs a font where Chinese texts would show as boxes, as on a bare Debian. A start never fails over it. Only the
 * first try delays one, since without a network each takes long.
 */
export async function ensureChineseFont(): Promise<void> {
  if (process.platform !== 'linux' || hasChineseFont() || !canInstallDebianPackages()) return;
  if (!isFirstTry()) return installBesideConsole([FONT_PACKAGE]);
  await installDebianPackages('a Chinese font', [FONT_PACKAGE]);
  if (hasChineseFont()) return;
  console.log(`Chinese texts may not be readable, as the font ${FONT_PACKAGE} is missing. The next start fetches it.`);
}

/** Notes the first try. A user who cannot write to the project has none. */
function isFirstTry(): boolean {
  try {
    mkdirSync(dirname(MARK), { recursive: true });
    writeFileSync(MARK, '', { flag: 'wx' });
    return true;
  } catch {
    return false;
  }
}

function hasChineseFont(): boolean {
  const fontList = spawnSync('fc-list', [':lang=zh', 'family'], { encoding: 'utf8' });
  if (fontList.status === 0) return fontList.stdout.trim() !== '';
  // Not every Debian has the tool that lists fonts.
  const { stdout } = spawnSync('dpkg', ['--status', FONT_PACKAGE], { encoding: 'utf8' });
  return Boolean(stdout?.includes('Status: install ok installed'));
}
