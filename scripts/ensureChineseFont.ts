import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { canInstallDebianPackages, installDebianPackages } from './installDebianPackages';

const FONT_PACKAGE = 'fonts-wqy-microhei';
/** Looking once is enough: listing the fonts delays a start, and so does each attempt without a network. */
const MARK = 'dist/stamps/chinese font';

/** Installs a font where Chinese texts would show as boxes, as on a bare Debian. A start never fails over it. */
export async function ensureChineseFont(): Promise<void> {
  if (process.platform !== 'linux' || existsSync(MARK)) return;
  if (!hasChineseFont()) {
    if (!canInstallDebianPackages()) return;
    await installDebianPackages('a Chinese font', [FONT_PACKAGE]);
    if (!hasChineseFont()) {
      console.log(`Chinese texts may not be readable. Please install a font for them, such as ${FONT_PACKAGE}.`);
    }
  }
  mkdirSync(dirname(MARK), { recursive: true });
  writeFileSync(MARK, '');
}

function hasChineseFont(): boolean {
  const fontList = spawnSync('fc-list', [':lang=zh', 'family'], { encoding: 'utf8' });
  if (fontList.status === 0) return fontList.stdout.trim() !== '';
  // Not every Debian has the tool that lists fonts.
  const { stdout } = spawnSync('dpkg', ['--status', FONT_PACKAGE], { encoding: 'utf8' });
  return Boolean(stdout?.includes('Status: install ok installed'));
}
