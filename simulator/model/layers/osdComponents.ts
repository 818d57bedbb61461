import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { OsdChange } from '../../../web/veskos/api/contract/layers/attributes';
import { OsdComponentType } from '../../../web/veskos/foundation/enums/layer';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { OsdComponent } from '../../../web/veskos/foundation/types/osd';
import { refuse } from '../Refusal';

/** The device's own font. It has no file and is in no list. */
export const BUILT_IN_FONT_ID = 1;

export const makeOsdText = (word: string, position: Rectangle): OsdComponent => ({
  componentId: 1,
  componentType: OsdComponentType.text,
  position: { ...position },
  fontId: BUILT_IN_FONT_ID,
  fontSize: 72,
  underline: OnOff.off,
  italic: OnOff.off,
  bold: OnOff.off,
  wordSpace: 0,
  lineSpace: 86,
  horizontalAlign: 0,
  verticalAlign: 0,
  font: { color: { R: 255, G: 255, B: 255 } },
  background: { enable: OnOff.off, color: { R: 0, G: 0, B: 0 } },
  staticText: { word, direction: 0 },
});

/** A picture has no components: only its switch and its position can change. */
export function changeOsd(layer: LayerRecord, componentId: number | undefined, change: OsdChange): void {
  const { text, picture } = layer.osd?.osdInfo ?? refuse(`layer ${layer.layerId} is no OSD layer`);
  const { enable, offset, ...fields } = change;
  if (enable !== undefined) layer.enable = enable;
  for (const { position } of text?.components ?? []) {
    position.x += offset?.x ?? 0;
    position.y += offset?.y ?? 0;
  }
  if (componentId !== undefined) {
    const component = text?.components.find((held) => held.componentId === componentId);
    Object.assign(component ?? refuse(`no component ${componentId}`), fields);
  } else if (picture && fields.position) {
    picture.position = { ...fields.position };
    layer.window = { ...fields.position };
  }
}
