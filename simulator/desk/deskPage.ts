import { readFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import { buildLookTokens } from '../../web/kit/theme/tokens/buildLookTokens';
import { ThemeId } from '../../web/kit/theme/tokens/themeId';
import type { FileReply } from '../model/command';

export const DESK_PATH = '/desk';

/** Forbids frames, in which another page could lay the keys under the operator's mouse. */
export const DESK_PAGE_POLICY = "default-src 'self'; img-src data:; frame-ancestors 'none'";

/** The folder of the page. The build copies it next to the bundle, so this path holds there too. */
const ROOT = join(import.meta.dirname, 'page');

const FILES = ['desk.css', 'desk.js', 'controls.js', 'keys.js', 'elements.js'];

const CONTENT_TYPES: Record<string, string> = { '.html': 'text/html', '.css': 'text/css', '.js': 'text/javascript' };

/** Reads a file of the page, or gives nothing when the path is not one of these. */
export function readDeskFile(pathname: string): FileReply | undefined {
  if (pathname === DESK_PATH || pathname === `${DESK_PATH}/`) return toReply('index.html');
  if (pathname === `${DESK_PATH}/colours.css`) return toReply('colours.css', Buffer.from(declareColours()));
  const name = FILES.find((file) => pathname === `${DESK_PATH}/${file}`);
  return name ? toReply(name) : undefined;
}

function toReply(name: string, bytes = readFileSync(join(ROOT, name))): FileReply {
  return { bytes, contentType: `${CONTENT_TYPES[extname(name)]}; charset=utf-8` };
}

function declareColours(): string {
  const tokens = Object.entries(buildLookTokens(ThemeId.gray));
  return `:root { ${tokens.map(([name, value]) => `--${name}: ${value};`).join(' ')} }`;
}
