import type { Rectangle } from '../../../../common/geometry/shapes';
import type { EditorLayer } from '../../../layers/editorTypes';
import { listComponents } from '../../../layers/osd/listComponents';
import { findFontFamily } from '../../../layers/osd/osdFonts';
import { buildOsdTextBox, type OsdTextBox } from '../../../layers/osd/osdTextBox';

/** One text, clock or weather box over a screen. */
export interface CanvasText {
  componentId: number;
  window: Rectangle;
  box: OsdTextBox;
  /** The CSS family of its font. */
  family: string;
  /** Whether the font cannot be fetched, and another one stands in. */
  lacksFont: boolean;
  /** The way that a moving text has come, in device pixels. */
  movedPx: number;
}

export const toCanvasTexts = (layer: EditorLayer): CanvasText[] =>
  listComponents(layer).map((component) => {
    const box = buildOsdTextBox(component, layer.sn);
    const { family, isMissing } = findFontFamily(layer.sn, component.fontId);
    return {
      componentId: component.componentId,
      window: component.position,
      box,
      family,
      lacksFont: isMissing,
      movedPx: (performance.now() / 1000) * (box.moveSpeed ?? 0),
    };
  });
