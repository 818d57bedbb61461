import { useEffect } from 'react';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { xmlCousumeCur } from '../../device/utils/xml/XmlUtils';
import { ConnectorPluginMode } from '../../foundation/enums/cards';
import { ModelId } from '../../foundation/enums/device';
import { memberName } from '../../foundation/enums/memberName';
import { logger } from '../../foundation/logging/logger';
import { DBManager } from '../../foundation/storage/dbManager';
import { createAtom } from '../../foundation/stores/atom';
import { currentDeviceManager, readDeviceSubcardList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { SWITCHER_MODELS, VIDEO_SPLICER_MODELS } from '../../foundation/tables/modelLists';
import type { SubcardRecord } from '../../foundation/types/device';
import { buildPanelLayout, describePanelShape, type PanelSource } from './layout/buildPanelLayout';
import { completeFixedSlots, getFixedSlotIndexes } from './layout/fixedSlots';
import type { PanelLayout } from './layout/panelLayout';
import { listPanelSockets } from './panelSockets';

/** The rear panel of the entered device. It is undefined while it is being laid out. @owner page */
export const panelLayoutAtom = createAtom<PanelLayout | undefined>('device-panel-config', undefined);

/** The entry of the page's database with the layouts by model. */
const CACHE_KEY = 'devicePanelConfig';

const readCache = async (): Promise<Partial<Record<ModelId, PanelLayout>>> =>
  (await DBManager.getInstance().getItem<Partial<Record<ModelId, PanelLayout>>>(CACHE_KEY)) ?? {};

/** The models whose cards can be exchanged, so that each device has a panel of its own. */
const REBUILT_MODELS: readonly ModelId[] = [...SWITCHER_MODELS, ModelId.KetlaPro, ...VIDEO_SPLICER_MODELS];

/** Whether a model has slots for input and output cards. All others are made in one piece, or take only senders. */
export const takesCards = (modelId: ModelId | undefined) => modelId !== undefined && REBUILT_MODELS.includes(modelId);

/** Whether a model has a panel. The small devices show none. */
export const hasCardPanel = (modelId: ModelId | undefined) =>
  modelId !== undefined && modelId !== ModelId.OrlanMini && modelId !== ModelId.Gusk;

const isPluginType = (mode: unknown) => mode === ConnectorPluginMode.plugin_type;

/** Reads the entered device. Gives nothing while the data are still those of the one before. */
function readEnteredDevice() {
  const { selectDeviceKey, deviceDataModel } = useDeviceDataStore.getState();
  return deviceDataModel?.sn === selectDeviceKey ? deviceDataModel : undefined;
}

/** Lays out a model's panel for the entered device and publishes it. A layout that is passed is only completed. */
export async function getDeviceConfig(
  modelId: ModelId,
  cards?: readonly SubcardRecord[],
  layout?: PanelLayout,
): Promise<void> {
  const device = readEnteredDevice();
  if (!device || !hasCardPanel(device.modelId)) return;
  const { sn } = device;
  // The cards may be in the device's own record or in the list of cards first.
  if (device.subcards.length === 0 && readDeviceSubcardList(sn).length === 0) return;
  const description = await xmlCousumeCur.getCurDevice(sn);
  const isPlugin = isPluginType(description?.feature()?.number('ConnectorPluginMode'));
  // A device with cards of its own keeps its panel to itself, since that would be wrong for the next device of the
  // model.
  const isOwn = isPlugin || REBUILT_MODELS.includes(modelId);
  const cache = isOwn ? {} : await readCache();
  if (readEnteredDevice()?.sn !== sn) return;

  const listed = readDeviceSubcardList(sn);
  const source: PanelSource = {
    modelId,
    cards: listed.length > 0 ? listed : (cards ?? device.subcards),
    description,
    isPlugin,
    sockets: listPanelSockets(sn),
  };
  const cached = cache[modelId];
  const isKnown = cached?.id === describePanelShape(source);
  const found = isKnown ? cached : (layout ?? buildPanelLayout(source));
  panelLayoutAtom.set(completeFixedSlots(found, modelId, getFixedSlotIndexes(description)));
  // Without the description, slots and groups are missing in the layout. It may only be shown until that has arrived.
  if (found && description && !isKnown && !isOwn && memberName(ModelId, modelId)) {
    await DBManager.getInstance()
      .setItem(CACHE_KEY, { ...cache, [modelId]: found })
      .catch((error) => logger.warn('the layout of a panel could not be kept', error));
  }
}

/** Whether a model lays out the cards that it reports. For a device whose connectors are fixed, those do not count. */
export const getDeviceConfigIsPlugin = (modelId: ModelId, mode: unknown) =>
  isPluginType(mode) ? getDeviceConfig(modelId) : getDeviceConfig(modelId, []);

/** Keeps the layout of the entered device's panel up to date for as long as a view shows it. */
export function useDevicePanelConfig() {
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  useEffect(() => {
    // A panel may have been laid out after the last view of it had closed.
    panelLayoutAtom.set(undefined);
    if (!sn) return undefined;
    let shown = '';
    const follow = () => {
      const device = readEnteredDevice();
      if (!device) return;
      // Only the shape is followed. Signals come and go all the time, and do not change it.
      const shape = describePanelShape({ cards: readDeviceSubcardList(sn), sockets: listPanelSockets(sn) });
      const next = `${shape} ${Boolean(readDeviceXml(sn))}`;
      if (next === shown) return;
      shown = next;
      void getDeviceConfig(device.modelId);
    };
    follow();
    const stop = currentDeviceManager()?.watchDevice(sn, follow);
    return () => {
      stop?.();
      panelLayoutAtom.set(undefined);
    };
  }, [sn]);
  return { getDeviceConfig, getDeviceConfigIsPlugin };
}
