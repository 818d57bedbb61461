/*
 * Makes the components of on-screen texts and applies changes to an OSD layer. A component is put
 * together from its content, a position and a default look, in which the content has the last
 * word. Changes are written straight into the layer record, and the caller is left to report them.
 */
import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { OsdChange } from '../../../web/veskos/api/contract/layers/attributes';
import {
  OsdComponentType,
  OsdHorizontalAlign,
  OsdLanguage,
  OsdMoveDirection,
  OsdTextDirection,
  OsdTimeSource,
  OsdVerticalAlign,
  TextLineMode,
} from '../../../web/veskos/foundation/enums/layer';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { OsdComponent } from '../../../web/veskos/foundation/types/osd';
import { withWeather } from '../pictures/weatherCities';
import { refuse } from '../Refusal';

/** The device's own font, which stays when all others are deleted. */
export const BUILT_IN_FONT_ID = 1;

/**
 * Only the type is required; any other field given here replaces the default look in
 * makeOsdComponent.
 */
type Content = Partial<OsdComponent> & Pick<OsdComponent, 'componentType'>;

/** What a component shows, without its look. */
export const OSD_CONTENTS = {
  text: (word: string): Content => ({
    componentType: OsdComponentType.text,
    staticText: { word, direction: OsdTextDirection.horizontal },
  }),
  ticker: (word: string): Content => ({
    componentType: OsdComponentType.dynamicText,
    dynamicText: { word, speed: 120, direction: OsdMoveDirection.toLeft },
  }),
  clock: (): Content => ({
    componentType: OsdComponentType.time,
    language: OsdLanguage.english,
    date: {
      isMultiLine: TextLineMode.singleLine,
      componentSpace: 24,
      timeSource: OsdTimeSource.online,
      timeZone: 'UTC',
      timeOffset: 0,
    },
  }),
  weather: (): Content => ({
    componentType: OsdComponentType.weather,
    language: OsdLanguage.english,
    weather: withWeather(
      { isMultiLine: TextLineMode.singleLine, componentSpace: 24, city: { id: '3', name: 'London', country: '' } },
      OsdLanguage.english,
    ),
  }),
};

/**
 * The position is copied because changeOsd shifts it in place. The content is spread last, so a
 * font size of 48 in it wins over the 72 here.
 */
export const makeOsdComponent = (componentId: number, content: Content, position: Rectangle): OsdComponent => ({
  componentId,
  position: { ...position },
  fontId: BUILT_IN_FONT_ID,
  fontSize: 72,
  underline: OnOff.off,
  italic: OnOff.off,
  bold: OnOff.off,
  wordSpace: 0,
  lineSpace: 86,
  horizontalAlign: OsdHorizontalAlign.left,
  verticalAlign: OsdVerticalAlign.top,
  font: { color: { R: 255, G: 255, B: 255 } },
  background: { enable: OnOff.off, color: { R: 0, G: 0, B: 0 } },
  ...content,
});

/** A picture has no components: only its switch and its position can change. */
export function changeOsd(layer: LayerRecord, componentId: number | undefined, change: OsdChange): void {
  const { text, picture } = layer.osd?.osdInfo ?? refuse(`layer ${layer.layerId} is no OSD layer`);
  // What remains in `fields` goes to a single component, or for a picture only its position is
  // used.
  const { enable, offset, components, ...fields } = change;
  if (enable !== undefined) layer.enable = enable;
  // New components are put in before the loop, so an offset in the same change shifts them and not
  // the old ones. A position in `fields` is written after the shift and replaces it for that
  // component.
  if (components && text) text.components = components;
  for (const { position } of text?.components ?? []) {
    position.x += offset?.x ?? 0;
    position.y += offset?.y ?? 0;
  }
  if (componentId !== undefined) {
    const component = text?.components.find((held) => held.componentId === componentId);
    Object.assign(component ?? refuse(`no component ${componentId}`), fields);
    // Runs after the fields are assigned, so that the weather is made for the new language when
    // the change carries one.
    if (component?.weather) component.weather = withWeather(component.weather, component.language);
  } else if (picture && fields.position) {
    picture.position = { ...fields.position };
    // The layer's window follows the picture. Each gets its own copy, so a later change in place
    // to one leaves the other alone.
    layer.window = { ...fields.position };
  }
}
