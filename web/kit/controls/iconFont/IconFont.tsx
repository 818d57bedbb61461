import { useEffect, useRef, useState } from 'react';
import { joinClasses } from '../joinClasses';
import type { IconProps } from './KitIcon';
import { loadScript } from './loadScript';
import { type IconColors, recolor } from './recolor';
import './icon.css';

export interface IconFontOptions {
  /** The address of a script that adds one `symbol` for each icon to the document, or a function that does so. */
  url: string | (() => Promise<unknown>);
  prefix?: string;
}

const DEFAULT_VIEW_BOX = '0 0 1024 1024';
const SYMBOL_POLL_MS = 500;

/** Makes the icon component of a sprite. The kit's own icons need no sprite: they are drawn by `KitIcon`. */
export function IconFont({ url, prefix }: IconFontOptions) {
  let isRequested = false;

  function ensureLoaded(): void {
    if (isRequested) return;
    isRequested = true;
    (typeof url === 'string' ? loadScript(url) : url()).catch((error: unknown) => {
      console.error('iconfontjs加载失败', error);
      isRequested = false;
    });
  }

  function SpriteIcon({ type, colorful, viewBox, className, ...svgProps }: IconProps<string>) {
    const symbolId = prefix ? `${prefix}-${type}` : type;
    const symbol = useSymbol(colorful && symbolId);
    useEffect(ensureLoaded, []);
    return (
      // biome-ignore lint/a11y/noSvgWithoutTitle: the caller names an icon that says something
      <svg
        width="1em"
        height="1em"
        fill="currentColor"
        focusable="false"
        viewBox={viewBox ?? symbol?.getAttribute('viewBox') ?? DEFAULT_VIEW_BOX}
        className={joinClasses('fenn-icon', className)}
        {...svgProps}
      >
        {colorful ? (
          symbol && <RecoloredCopy symbol={symbol} colorful={colorful} />
        ) : (
          <use xlinkHref={`#${symbolId}`} />
        )}
      </svg>
    );
  }

  ensureLoaded();
  return Object.assign(SpriteIcon, { url, prefix });
}

/** The symbol, as soon as its sprite is in the document. */
function useSymbol(symbolId: string | undefined): Element | undefined {
  const [symbol, setSymbol] = useState<Element>();
  useEffect(() => {
    if (!symbolId) return;
    const look = () => {
      const found = [...document.querySelectorAll('symbol')].find(({ id }) => id === symbolId);
      if (found) clearInterval(poll);
      setSymbol(found);
    };
    const poll = setInterval(look, SYMBOL_POLL_MS);
    look();
    return () => clearInterval(poll);
  }, [symbolId]);
  return symbolId ? symbol : undefined;
}

function RecoloredCopy({ symbol, colorful }: { symbol: Element; colorful: IconColors }) {
  const groupRef = useRef<SVGGElement>(null);
  useEffect(() => {
    const group = groupRef.current;
    if (!group) return;
    group.replaceChildren(...symbol.cloneNode(true).childNodes);
    recolor(group.querySelectorAll('path'), 'fill', colorful);
  }, [symbol, colorful]);
  return <g ref={groupRef} />;
}
