// The fields of the texts, clocks and weather boxes over a screen. Each component has sections of its own.

import type { Size } from '../../../common/geometry/shapes';
import type { Field } from '../../../kit/form/section';
import { describeLayer, section } from '../../device/settings/section';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import {
  OsdComponentType,
  OsdHorizontalAlign,
  OsdMoveDirection,
  OsdTextDirection,
  OsdTimeSource,
  OsdVerticalAlign,
  TextLineMode,
} from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceOsdFontList } from '../../foundation/stores/readDeviceSections';
import type { OsdComponent } from '../../foundation/types/osd';
import type { EditorLayer } from '../editorTypes';
import { findScreenOfLayer } from '../placement/placeLayers';
import { componentSetting } from './osdSetting';
import { isOsdPartDisabled } from './osdSupport';
import { readTimeZones, toTimeZoneOptions } from './timeZones';

type OsdField = Field<EditorLayer, OsdComponent, MessageId>;

/**
 * Clocks and weather boxes are looked up under this same entry too, since all sections and choices
 * below go through here. The result can be undefined, which is why choices reads it with a
 * question mark.
 */
const describeText = (layer: EditorLayer) => describeLayer(layer, 'OSD.Text');

/** Makes a label of a name that is no text of the console. The dictionary gives it back as it is. */
const asLabel = (name: string) => name as MessageId;

/** Gives the choices that the device allows. A device that lists none allows all. */
const choices = (labels: Readonly<Record<number, MessageId>>, feature?: string) => (layer: EditorLayer) => {
  // Three cases end in an empty list: no feature was named, the layer has no description, or the
  // description lists no numbers. The filter below then lets every label through.
  const allowed = (feature && describeText(layer)?.numbers(`${feature}.Enum`)) || [];
  // Object keys come back as strings, so they are turned into numbers again before they are
  // compared with the allowed ones. Whole-number keys are listed in ascending order, whatever the
  // order in which the labels are written.
  return Object.entries(labels)
    .map(([value, labelId]) => ({ value: Number(value), labelId }))
    .filter(({ value }) => allowed.length === 0 || allowed.includes(value));
};

export const OsdComponentTypeMessage: Readonly<Record<OsdComponentType, MessageId>> = {
  [OsdComponentType.text]: 'layer-osd-text',
  [OsdComponentType.dynamicText]: 'layer-osd-dynamic-text',
  [OsdComponentType.time]: 'layer-osd-time',
  [OsdComponentType.weather]: 'layer-osd-weather',
};

/** Names a part of an OSD. A device with newer firmware may have parts that the console does not know. */
export const getOsdPartName = (type: OsdComponentType): MessageId => OsdComponentTypeMessage[type] ?? 'osd-content';

/**
 * A layer without a screen gets an empty window at the origin. The shifts in placeFields are then
 * zero, and a box at x 50 with width 200 gets the range 0 to 50.
 */
const readScreenWindow = (layer: EditorLayer) =>
  findScreenOfLayer(layer)?.mosaic.window ?? { x: 0, y: 0, width: 0, height: 0 };

/**
 * Makes the fields for the place and length of a component's box, counted from the corner of the screen. The box stays
 * on the screen and holds at least one letter. One that is beyond these limits already keeps its place until it is
 * moved.
 */
function placeFields(axis: 'x' | 'y', side: keyof Size, labelId: MessageId, sideLabelId: MessageId): OsdField[] {
  // The type promises a position, but componentSetting reads a component that is gone as an empty
  // object. The ranges below use position without a check and rely on this condition.
  const isOffered: OsdField['isOffered'] = ({ position }) => position !== undefined;
  return [
    {
      kind: 'number',
      path: `position.${axis}`,
      labelId,
      isOffered,
      // The limits are in stored coordinates, as position is. On a screen that starts at 1920 and
      // is 1920 wide, a box of width 400 may start between 1920 and 3440.
      range({ position }, layer) {
        const { [axis]: start, [side]: length } = readScreenWindow(layer);
        const last = start + length - position[side];
        // Widening the limits to the present value keeps min at or below max even for a box wider
        // than the screen. With the screen above and a width of 2000 at 1920, last is 1840, yet
        // the range is 1920 to 1920.
        return { min: Math.min(position[axis], start), max: Math.max(position[axis], last) };
      },
      unit: {
        // The two conversions must stay exact inverses. On a screen that starts at 1920, a stored
        // 2000 is shown as 80, and an entered 80 is stored as 2000. Lengths need no such shift.
        toShown: (at, layer) => at - readScreenWindow(layer)[axis],
        toStored: (at, layer) => at + readScreenWindow(layer)[axis],
        step: 1,
      },
    },
    {
      kind: 'number',
      path: `position.${side}`,
      labelId: sideLabelId,
      isOffered,
      // The far edge depends on where the box starts: on a screen from 1920 to 3840, a box at 3600
      // has room for 240. If it starts beyond the edge, room is negative and the present length
      // becomes the maximum.
      range({ position, fontSize }, layer) {
        const { [axis]: start, [side]: length } = readScreenWindow(layer);
        const room = start + length - position[axis];
        return { min: Math.min(position[side], fontSize), max: Math.max(position[side], room) };
      },
    },
  ];
}

const PLACE_FIELDS = [
  ...placeFields('x', 'width', 'layer-cut-x', 'edit-layer-attr-layer-width'),
  ...placeFields('y', 'height', 'layer-cut-y', 'edit-layer-attr-layer-height'),
];

/**
 * All component types share these fields. The alignment choices name no feature, so they are
 * offered whole on every device.
 */
const FONT_FIELDS: readonly OsdField[] = [
  {
    kind: 'select',
    path: 'fontId',
    labelId: 'font-setting',
    options: ({ sn }) => readDeviceOsdFontList(sn).map(({ id, name }) => ({ value: id, labelId: asLabel(name) })),
  },
  { kind: 'slider', path: 'fontSize', labelId: 'osd-font-size', feature: 'FontSize' },
  { kind: 'colour', path: 'font.color', labelId: 'osd-font-colour' },
  { kind: 'switch', path: 'bold', labelId: 'osd-font-bold' },
  { kind: 'switch', path: 'italic', labelId: 'osd-font-italic' },
  { kind: 'switch', path: 'underline', labelId: 'osd-font-underline' },
  { kind: 'slider', path: 'wordSpace', labelId: 'osd-letter-space', feature: 'LetterSpacing' },
  { kind: 'slider', path: 'lineSpace', labelId: 'osd-line-height', feature: 'LineHeight' },
  {
    kind: 'buttons',
    path: 'horizontalAlign',
    labelId: 'osd-align-horizontal',
    options: choices({
      [OsdHorizontalAlign.left]: 'osd-align-left',
      [OsdHorizontalAlign.centre]: 'osd-align-centre',
      [OsdHorizontalAlign.right]: 'osd-align-right',
    }),
  },
  {
    kind: 'buttons',
    path: 'verticalAlign',
    labelId: 'osd-align-vertical',
    options: choices({
      [OsdVerticalAlign.top]: 'osd-align-top',
      [OsdVerticalAlign.middle]: 'osd-align-middle',
      [OsdVerticalAlign.bottom]: 'osd-align-bottom',
    }),
  },
  { kind: 'switch', path: 'background.enable', labelId: 'osd-background' },
  {
    kind: 'colour',
    path: 'background.color',
    labelId: 'osd-background-colour',
    // A component without a background counts as switched off, so its colour stays hidden.
    isOffered: ({ background }) => background?.enable === OnOff.on,
  },
];

const lines = (path: 'date.isMultiLine' | 'weather.isMultiLine'): OsdField => ({
  kind: 'buttons',
  path,
  labelId: 'osd-lines',
  options: choices({
    [TextLineMode.singleLine]: 'osd-lines-single',
    [TextLineMode.multipleLine]: 'osd-lines-multiple',
  }),
});

/**
 * The compiler demands an entry for each known type. For a type that a device reports beyond
 * these, osdSections falls back to an empty list.
 */
const CONTENT_FIELDS: Readonly<Record<OsdComponentType, readonly OsdField[]>> = {
  [OsdComponentType.text]: [
    {
      kind: 'buttons',
      path: 'staticText.direction',
      labelId: 'osd-text-direction',
      options: choices(
        {
          [OsdTextDirection.horizontal]: 'osd-text-horizontal',
          [OsdTextDirection.vertical]: 'osd-text-vertical',
        },
        'StaticText.Direction',
      ),
    },
  ],
  [OsdComponentType.dynamicText]: [
    {
      kind: 'select',
      path: 'dynamicText.direction',
      labelId: 'osd-text-direction',
      options: choices(
        {
          [OsdMoveDirection.toLeft]: 'osd-move-left',
          [OsdMoveDirection.toRight]: 'osd-move-right',
          [OsdMoveDirection.up]: 'osd-move-up',
          [OsdMoveDirection.down]: 'osd-move-down',
        },
        'DynamicText.Direction',
      ),
    },
    { kind: 'slider', path: 'dynamicText.speed', labelId: 'osd-text-speed', feature: 'Speed' },
  ],
  [OsdComponentType.time]: [
    {
      kind: 'buttons',
      path: 'date.timeSource',
      labelId: 'osd-time-source',
      options: choices(
        { [OsdTimeSource.local]: 'time-type-local', [OsdTimeSource.online]: 'time-type-online' },
        'Time.Source',
      ),
    },
    {
      kind: 'select',
      path: 'date.timeZone',
      labelId: 'osd-time-zone',
      options: ({ sn }) =>
        toTimeZoneOptions(readTimeZones(sn), ConfigManage.getInstance().getInitLang()).map(({ value, label }) => ({
          value,
          labelId: asLabel(label),
        })),
      // Keeps timeOffset in step with timeZone. Both lie in date, which toEntries sends as one
      // field, so the device gets them together.
      complete(component, { sn }) {
        const { date } = component;
        const zone = readTimeZones(sn).find(({ Value }) => Value === date?.timeZone);
        // Copies instead of writing into date: componentSetting finds changed fields by comparing
        // with the held component, and a change made in place would go unnoticed and unsent. A
        // zone that the list lacks leaves the offset as it was.
        return date && zone ? { ...component, date: { ...date, timeOffset: zone.Offset } } : component;
      },
    },
    lines('date.isMultiLine'),
  ],
  [OsdComponentType.weather]: [lines('weather.isMultiLine')],
};

/** Makes the sections of one component. */
export function osdSections(componentId: number, componentType: OsdComponentType) {
  const own = componentSetting(componentId);
  const setting: typeof own = {
    ...own,
    // The obstacle of the component's own setting comes first; the missing support is named only
    // when there is no other. The call must go to own, as the overriding function would call
    // itself without end.
    findObstacle: (layer) =>
      own.findObstacle(layer) ?? (isOsdPartDisabled(layer.sn, componentType) ? 'osd-unsupported' : undefined),
  };
  // All three sections share the one setting, so the added obstacle holds for each of them. A
  // component of unknown type still gets its place and font fields, with an empty content section.
  return {
    setting,
    place: section({ titleId: 'layer-panel-position', setting, feature: describeText, fields: PLACE_FIELDS }),
    font: section({ titleId: getOsdPartName(componentType), setting, feature: describeText, fields: FONT_FIELDS }),
    content: section({
      titleId: 'osd-content',
      setting,
      feature: describeText,
      fields: CONTENT_FIELDS[componentType] ?? [],
    }),
  };
}
