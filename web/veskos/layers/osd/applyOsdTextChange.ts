import { OsdComponentType, type OsdMoveDirection, type OsdTextDirection } from '../../foundation/enums/layer';
import type { OsdComponent } from '../../foundation/types/osd';

/** Gives the component with other words, another direction or speed. What the change leaves out stays. */
export function applyOsdTextChange(
  component: OsdComponent,
  { content, textDirection, textSpeed }: { content?: string; textDirection?: number; textSpeed?: number },
): OsdComponent {
  const { componentType, staticText, dynamicText } = component;
  if (componentType === OsdComponentType.text) {
    const { word = '', direction = 0 } = staticText ?? {};
    const changed = { word: content ?? word, direction: (textDirection ?? direction) as OsdTextDirection };
    return { ...component, staticText: changed };
  }
  if (componentType !== OsdComponentType.dynamicText) return component;
  const { word = '', direction = 0, speed = 0 } = dynamicText ?? {};
  return {
    ...component,
    dynamicText: {
      word: content ?? word,
      direction: (textDirection ?? direction) as OsdMoveDirection,
      speed: textSpeed ?? speed,
    },
  };
}
