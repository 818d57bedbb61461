import { type SVGProps, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { joinClasses } from '../joinClasses';
import { KIT_ICONS, type KitIconName } from './kitIcons';
import { type IconColors, recolor } from './recolor';
import './icon.css';

export interface IconProps<Name extends string> extends SVGProps<SVGSVGElement> {
  type: Name;
  colorful?: IconColors;
}

/** Draws an outline icon in the size and colour of the text. Screen readers skip it unless it has an `aria-label`. */
export function KitIcon({ type, colorful, className, ref, ...svgProps }: IconProps<KitIconName>) {
  const Drawing = KIT_ICONS[type];
  const svgRef = useRef<SVGSVGElement>(null);
  useImperativeHandle<SVGSVGElement | null, SVGSVGElement | null>(ref, () => svgRef.current);

  useLayoutEffect(() => {
    if (!colorful || !svgRef.current) return;
    const shapes = [...svgRef.current.children];
    recolor(shapes, 'stroke', colorful);
    return () => {
      for (const shape of shapes) shape.removeAttribute('stroke');
    };
  });

  return (
    <Drawing
      ref={svgRef}
      size="1em"
      focusable="false"
      role={svgProps['aria-label'] ? 'img' : undefined}
      data-icon={type}
      className={joinClasses('fenn-icon', className)}
      {...svgProps}
    />
  );
}
