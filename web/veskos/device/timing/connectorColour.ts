// The colours of single connectors. Each is sent only when the device can carry it with the connector's timing.
import type { Field } from '../../../kit/form/section';
import { toast } from '../../../kit/toast/toast';
import type { Failure } from '../../api/client/serviceReply';
import {
  putInterfaceColorDepth,
  putInterfaceColorDynamicRange,
  putInterfaceColorGamut,
  putInterfaceColorRange,
  putInterfaceColorSpace,
} from '../../api/endpoints/interfaceTiming';
import { ColorDepth, ColorSpace } from '../../foundation/enums/colour';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { COLOR_GAMUT_OPTIONS } from '../../foundation/tables/colourOptions';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { PresetAndActual } from '../../foundation/types/signalColour';
import {
  type ColorOptionTarget,
  type ColourField,
  type ColourFieldState,
  getColourFieldState,
  listColourOptions,
} from '../capabilities/colourFeatures';
import { explainGamuts } from '../capabilities/hdrRules';
import { type DeviceInterface, interfaceSetting } from '../settings/interfaceSetting';
import { section, whenDescribed } from '../settings/section';
import { findInterface } from './connectorLabel';
import { isInterfaceColourCarried } from './interfaceBandwidth';

/** The field of a connector's record, the request and the label for each colour. */
const COLOURS = {
  colorSpace: { key: 'colorSpace', send: putInterfaceColorSpace, labelId: 'device-attribute-sampling' },
  colorDepth: { key: 'colorDepth', send: putInterfaceColorDepth, labelId: 'device-attribute-bitDepth' },
  colorRange: { key: 'colorRange', send: putInterfaceColorRange, labelId: 'device-attribute-range1' },
  dynamicRange: {
    key: 'colorDynamicRange',
    send: putInterfaceColorDynamicRange,
    labelId: 'device-attribute-dynamicRange',
  },
  colorGamut: { key: 'colorGamut', send: putInterfaceColorGamut, labelId: 'device-attribute-colorGamut' },
} as const satisfies Record<ColourField, { key: keyof InterfaceRecord; send: unknown; labelId: MessageId }>;

type ColourRow = Field<DeviceInterface, PresetAndActual<number>, MessageId>;

interface ColourRules {
  /** Finds the text that tells where the colour is set, if that is not here. */
  findBar?(record: DeviceInterface): MessageId | undefined;
  /** Finds the values that a connector can take, where its card does not decide that. */
  findState?(record: DeviceInterface): ColourFieldState | undefined;
}

/** The setting of one colour on inputs or on outputs. */
export function connectorColourSection(
  field: ColourField,
  target: ColorOptionTarget,
  { findBar, findState }: ColourRules = {},
) {
  const stateOf = (record: DeviceInterface) => findState?.(record) ?? getColourFieldState(field, record, target);
  const { key, send, labelId } = COLOURS[field];
  const row: ColourRow = {
    kind: 'select',
    path: 'preset',
    labelId,
    isOffered: (_, record) => stateOf(record)?.isSupport ?? true,
    options(record) {
      const options = listColourOptions(field, stateOf(record));
      const colours = { ...record, dynamicRange: record.colorDynamicRange };
      return field === 'colorGamut' ? explainGamuts(options, colours, target) : options;
    },
    findObstacle: (_, record) =>
      findBar?.(record) ?? (stateOf(record)?.isEditable === false ? 'colour-fixed-by-card' : undefined),
    // A connector whose depth was never set says 0.
    ...(field === 'colorDepth' && { standIn: ({ preset }: PresetAndActual<number>) => preset || ColorDepth.bit8 }),
  };
  return section<DeviceInterface, PresetAndActual<number>>({
    titleId: labelId,
    setting: interfaceSetting(key, {
      isSingle: true,
      pace: 'end',
      async check(sn, entries) {
        const verdicts = await Promise.all(
          entries.map((entry) => {
            const record = findInterface(sn, entry.interfaceId);
            return !record || isColourPossible({ ...record, sn }, field, entry[key].preset);
          }),
        );
        return !verdicts.includes(false);
      },
      send(entries, device) {
        const wishes = entries.map((entry) => ({
          interfaceId: entry.interfaceId,
          [key]: { preset: entry[key].preset },
        }));
        return send(wishes as never, device);
      },
      describeRefusal: (reply, [entry]) =>
        field === 'colorGamut' ? describeGamutRefusal(reply, entry[key].preset) : undefined,
    }),
    feature: whenDescribed,
    fields: [row],
  });
}

/** Whether a connector can send or take a colour. If not, the operator is told why. */
export function isColourPossible(
  record: DeviceInterface,
  field: ColourField,
  value: number,
): boolean | Promise<boolean> {
  if (field === 'colorGamut' || field === 'colorRange') return true;
  const flaw = field === 'colorSpace' && value === ColorSpace.YCbCr420 && findSubsamplingFlaw(record);
  if (flaw) toast.warning(formatMessage({ id: flaw }));
  return !flaw && isInterfaceColourCarried(record, { tag: field, value });
}

/** Finds the reason why a picture cannot be sent as YCbCr 4:2:0, in which several pixels share their colour. */
export function findSubsamplingFlaw({
  actualThumbTiming: actual,
  presetThumbTiming: preset,
}: Pick<InterfaceRecord, 'actualThumbTiming' | 'presetThumbTiming'>): MessageId | undefined {
  const { width, height } = actual.width ? actual : preset;
  const isWide = width % 8 === 0;
  const isHigh = height % 2 === 0;
  if (isWide) return isHigh ? undefined : 'device-color-space-input-tips-3';
  return isHigh ? 'device-color-space-input-tips-2' : 'device-color-space-input-tips-1';
}

function describeGamutRefusal({ code }: Failure, gamut: number): string | undefined {
  const labelId = COLOR_GAMUT_OPTIONS.find(({ value }) => value === gamut)?.labelId;
  if (code !== ReplyCode.COLOR_SPACE_SETTING || !labelId) return undefined;
  return formatMessage({ id: 'color-gamut-select-error' }, { preset: formatMessage({ id: labelId }) });
}
