import { InterfaceCategory, SignalState } from '../../../foundation/enums/interface';
import type { DeviceRecord, SubcardRecord } from '../../../foundation/types/device';
import type { InterfaceRecord } from '../../../foundation/types/interface';

/**
 * How the interfaces of a device are told to its plug-in: "card" for a device whose cards have the resources, "canvas"
 * for one whose canvases do.
 */
export type InitDataMode = 'card' | 'canvas';

/** The model of card that is preferred among several in one slot, because only the output card has resources. */
export const ASSESS_PREFERRED_CARD_MODEL = 31_040;

const USED_CATEGORIES: readonly InterfaceCategory[] = [
  InterfaceCategory.Input,
  InterfaceCategory.Output,
  InterfaceCategory.AUX,
  InterfaceCategory.MVR,
];

/** The base information of a device, with all its cards. */
export type AssessBaseInfo = Partial<Omit<DeviceRecord, 'subcards'>> & { subcards?: readonly SubcardRecord[] };

/** The place of a connector on its card. */
export const getConnectorIndex = (connector: {
  index?: number;
  interfaceIdObj?: { connectorId?: number };
  connectorId?: number;
}) => connector.index ?? connector.interfaceIdObj?.connectorId ?? connector.connectorId;

/** Gives the interfaces that a plug-in is told of, and their crops, each with the fields of its interface. */
export function splitAssessInterfaces(interfaces: readonly InterfaceRecord[] = []) {
  const devicesInterfaceList = interfaces.filter(
    ({ auxiliaryInfo, state }) =>
      USED_CATEGORIES.includes(auxiliaryInfo?.connectorInfo?.interfaceType) && state !== SignalState.disabled,
  );
  const storeCropSource = devicesInterfaceList.flatMap((record) =>
    (record.crops ?? []).map((crop) => ({ ...record, ...crop })),
  );
  return { devicesInterfaceList, storeCropSource };
}

export function getInterfaceSubCardModelId(record: InterfaceRecord, base: AssessBaseInfo): number | undefined {
  const { slotId, connectorId } = record.interfaceIdObj ?? {};
  const cards = (base.subcards ?? []).filter((card) => card.slotId === slotId);
  const own = cards.find(
    ({ connectors = [] }) =>
      connectorId !== undefined && connectors.some((connector) => getConnectorIndex(connector) === connectorId),
  );
  const preferred = cards.find(({ modelId }) => modelId === ASSESS_PREFERRED_CARD_MODEL) ?? cards[0];
  // No card has the model 0: it stands for a model that the device has left out.
  return own?.modelId || record.auxiliaryInfo?.connectorInfo?.subCardModelId || record.modelId || preferred?.modelId;
}

export const buildInterfaceCache = (
  interfaces: readonly InterfaceRecord[],
  base: AssessBaseInfo,
  mode: InitDataMode = 'card',
) =>
  interfaces.map((record) => {
    const { interfaceId, interfaceIdObj, auxiliaryInfo, actualTiming, presetTiming } = record;
    const subCardModelId = mode === 'card' ? getInterfaceSubCardModelId(record, base) : undefined;
    return {
      interfaceId,
      interfaceIdObj,
      auxiliaryInfo:
        mode === 'card'
          ? { ...auxiliaryInfo, connectorInfo: { ...auxiliaryInfo?.connectorInfo, subCardModelId } }
          : auxiliaryInfo,
      actualTiming,
      presetTiming,
      crop: 'crop' in record ? record.crop : undefined,
    };
  });

export const buildCropSourceCache = (
  sources: readonly { cropId?: number; cropIdObj?: unknown; name?: string; crop?: unknown }[] = [],
) =>
  sources
    .filter((source) => Object.hasOwn(source, 'cropId'))
    .map(({ cropId, cropIdObj, name, crop }) => ({ cropId, cropIdObj, name, crop }));
