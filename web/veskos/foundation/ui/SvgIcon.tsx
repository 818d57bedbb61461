import { type CSSProperties, useInsertionEffect } from 'react';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { SVG_ICONS, type SvgIconName } from './svgIcons';

export type { SvgIconName };

const SPRITE_ID = 'pellor-svg-sprite';
const toSymbolId = (name: string) => `pellor-svg-${name}`;

interface SvgIconProps {
  src: SvgIconName;
  className?: string;
  style?: CSSProperties;
  width?: number | string;
  height?: number | string;
  /** The class of the drawing inside, to which "-use" is added. */
  useClassName?: string;
  onClick?(): void;
}

/** A picture from the page's sprite. For an icon in the colour and size of the text, use `KitIcon`. */
export function SvgIcon({ src, className, style, width, height, useClassName, onClick }: SvgIconProps) {
  useInsertionEffect(addSprite, []);
  return (
    // biome-ignore lint/a11y/noSvgWithoutTitle: the text beside a picture says what it means
    // biome-ignore lint/a11y/useKeyWithClickEvents: an owner that lets it be clicked offers the same with a key
    <svg
      className={joinClasses('pellor-svg', toSymbolId(src), className)}
      style={style}
      width={width}
      height={height}
      onClick={onClick && (() => onClick())}
    >
      <use
        href={`#${toSymbolId(src)}`}
        width={width}
        height={height}
        className={useClassName && `${useClassName}-use`}
      />
    </svg>
  );
}

function addSprite(): void {
  if (document.getElementById(SPRITE_ID)) return;
  const symbols = Object.entries(SVG_ICONS).map(
    ([name, { size, drawing }]) => `<symbol id="${toSymbolId(name)}" viewBox="0 0 ${size} ${size}">${drawing}</symbol>`,
  );
  document.body.insertAdjacentHTML(
    'afterbegin',
    `<svg id="${SPRITE_ID}" style="display: none">${symbols.join('')}</svg>`,
  );
}
