import type { Point } from '../../../common/geometry/shapes';
import type { FeatureElement } from '../../../kit/form/section';
import type { Setting } from '../../../kit/form/setting';
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { putInterfaceCutout, putInterfaceCutoutColor } from '../../api/endpoints/interfaceSources';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { deviceManager } from '../../device/core/DeviceManager';
import { UNSUPPORTED } from '../../device/settings/findFeature';
import { type DeviceInterface, type InterfaceEntry, interfaceSetting } from '../../device/settings/interfaceSetting';
import { section } from '../../device/settings/section';
import { CutoutType } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceInterfaceList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { CutoutSettings } from '../../foundation/types/inputPicture';
import { isShaped, listPossibleInputs } from '../../layers/attributes/keyingConflicts';
import { keyingTable, withoutCursor } from '../../layers/attributes/keyingFields';
import { endColourPick, openColourPick, sendCursorRequest } from '../../layers/attributes/openColourPick';
import { readCursor, withDefaultStrength, withPickedColour } from '../../layers/attributes/pickKeyColour';
import { withDefaults } from '../../layers/attributes/withDefaults';
import { useEditorStore } from '../../layers/layerEditorStore';

/** An input whose device can key it. */
export type KeyableInput = DeviceInterface & { cutout: CutoutSettings };

export const isKeyable = (record: DeviceInterface): record is KeyableInput => record.cutout !== undefined;

const ranges = (...paths: string[]) =>
  Object.fromEntries(
    paths.flatMap((path) => [
      [`${path}.Min`, 0],
      [`${path}.Max`, 100],
    ]),
  );

const USUAL_RANGES = ranges(
  ...['Brightness.Threshold', 'Brightness.Gain', 'Intelligence.MattingStrength', 'Intelligence.GainAdjust'],
);

/** What a device says of the keying of inputs with this connector. */
function describeInputKeying({ sn, auxiliaryInfo }: DeviceInterface): FeatureElement | undefined {
  const description = readDeviceXml(sn);
  if (!description) return undefined;
  const { type, interfaceType } = auxiliaryInfo.connectorInfo;
  const entry = description
    .connector(type)
    ?.list('CutoutGeneral.Interface')
    .find((one) => one.number('Type') === interfaceType);
  return withDefaults(entry?.child('CutoutGeneral') ?? UNSUPPORTED, USUAL_RANGES);
}

/**
 * Whether no layer forbids that these inputs are keyed: one that is shaped by a cut layer cannot show a keyed source. A
 * keyed backup could not take over there when it is needed.
 */
async function isFreeToKey(sn: string, entries: InterfaceEntry<'cutout'>[]): Promise<boolean> {
  const stored = readDeviceInterfaceList(sn);
  const added = entries.filter(
    ({ interfaceId, cutout }) =>
      cutout?.enable === OnOff.on && stored.find((one) => one.interfaceId === interfaceId)?.cutout?.enable !== OnOff.on,
  );
  if (added.length === 0) return true;
  const isAdded = ({ interfaceId }: { interfaceId: number }) => added.some((one) => one.interfaceId === interfaceId);
  const isInConflict = useEditorStore
    .getState()
    .layerList.some((layer) => layer.sn === sn && isShaped(layer) && listPossibleInputs(layer).some(isAdded));
  logger.info('[Cutout][handleEnableCutout] 开启抠像', { sn, added, isInConflict });
  if (isInConflict) toast.warning(formatMessage({ id: 'backup-cut-fill-for-cutout-tip' }));
  return !isInConflict;
}

const keyingSetting = interfaceSetting('cutout', {
  tag: DeviceReportTag.interfaceCutoutTag,
  isInPresets: true,
  pace: { afterRestMs: 100 },
  findObstacle: (record) => (withOriginSignal(record).actualThumbTiming.width ? undefined : 'layer-keying-no-picture'),
  check: isFreeToKey,
  send: (entries, device) =>
    putInterfaceCutout(
      entries.flatMap(({ interfaceId, cutout }) => (cutout ? { interfaceId, cutout: withoutCursor(cutout) } : [])),
      device,
    ),
}) as Setting<DeviceInterface, CutoutSettings>;

const table = keyingTable(describeInputKeying);

export const inputKeyingSection = section<DeviceInterface, CutoutSettings>({
  ...table,
  setting: keyingSetting,
  fields: table.fields.map((field) =>
    // An input that is not keyed has no colour to fit the sliders to.
    field.path.startsWith('hue.')
      ? {
          ...field,
          isOffered: (cutout, record) => cutout.enable === OnOff.on && (field.isOffered?.(cutout, record) ?? true),
        }
      : field,
  ),
});

/**
 * Tells the device where the operator points while picking a colour. The answer has the colour there. The operator is
 * told of a refusal, since the device shows a cursor in the picture until it has taken the end of the pick.
 */
export async function sendInputCursor(record: KeyableInput, pos: Point, enable: OnOff) {
  const { sn, interfaceId, cutout } = record;
  const reply = await sendCursorRequest(enable, () => {
    const seq = tagSequence.next(DeviceReportTag.interfaceCutoutCursorTag);
    return putInterfaceCutoutColor({ type: cutout.type, interfaceId, cursor: { pos, enable } }, { sn, seq });
  });
  if (reply.failure) tellRefusal(sn, reply.failure);
  return reply;
}

/** Picks the colour at this point of the input. A pick that was refused or has ended keeps the old colour. */
export async function pickInputColour(record: KeyableInput, pos: Point, signal?: AbortSignal): Promise<boolean> {
  const { answer } = await sendInputCursor(record, pos, OnOff.on);
  if (!answer || signal?.aborted) return false;
  const isTaken = await keyingSetting.set([record], (cutout) => ({
    ...withPickedColour(cutout, pos, answer.cursor.color),
    cursor: { ...cutout.cursor, enable: OnOff.off },
  }));
  if (isTaken && record.cutout.type === CutoutType.intelligent) {
    toast.success(formatMessage({ id: 'setting-successfully' }));
  }
  return isTaken;
}

/** A cancelled pick of smart keying begins anew, so that its strength does not stay fitted to another colour. */
export async function cancelInputPick(record: KeyableInput): Promise<void> {
  if (record.cutout.type !== CutoutType.intelligent) return;
  await keyingSetting.set([record], (cutout, thing) => withDefaultStrength(cutout, describeInputKeying(thing)));
}

/** Begins a pick. `stop` ends it in the view, when something else has to end it. */
export function beginInputPick(record: KeyableInput, stop: () => void): void {
  const { sn, interfaceId, cutout: begun } = record;
  // Other devices may show the input too, by a link.
  openColourPick(deviceManager.getDeviceSNList(), stop, async () => {
    const { cutout = begun } = readDeviceInterfaceList(sn).find((one) => one.interfaceId === interfaceId) ?? {};
    const picked = { ...record, cutout: { ...cutout, type: begun.type } };
    return !(await sendInputCursor(picked, readCursor(picked).pos, OnOff.off)).failure;
  });
  void sendInputCursor(record, readCursor(record).pos, OnOff.on);
}

const CHROMA_FEATURES = {
  hueRamp: 'HueRamp',
  hueClip: 'HueClip',
  saturationClip: 'SaturationClip',
  saturationGain: 'SaturationGain',
  spill: 'Spill',
  shadow: 'Shadow',
  highLigh: 'HighLigh',
} as const;

/** Puts the values of the key back to what the description says. The picked colour stays. A smart pick ends with it. */
export function resetInputKeying(record: KeyableInput): Promise<boolean> {
  if (record.cutout.type === CutoutType.intelligent) endColourPick();
  return keyingSetting.set([record], (cutout, thing) => {
    const described = describeInputKeying(thing);
    if (cutout.type === CutoutType.intelligent) return withDefaultStrength(cutout, described);
    const read = (path: string, old: number) => described?.number(`${path}.Value`) ?? old;
    if (cutout.type === CutoutType.brightness) {
      const { threshold, gain } = cutout.brightness;
      const levels = { threshold: read('Brightness.Threshold', threshold), gain: read('Brightness.Gain', gain) };
      return { ...cutout, brightness: { ...cutout.brightness, ...levels } };
    }
    const hue = { ...cutout.hue };
    for (const [name, feature] of Object.entries(CHROMA_FEATURES) as [keyof typeof CHROMA_FEATURES, string][]) {
      hue[name] = read(`Hue.${feature}`, hue[name]);
    }
    return { ...cutout, hue: { ...hue, hueClip: Math.min(hue.hueClip, hue.hueRamp) } };
  });
}
