import { COMMON_THROTTLE_INTERVAL, rateLimit } from '../../../common/rateLimit';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { isInputConnector } from '../../device/connectors/connectorDirection';
import { deviceManager } from '../../device/core/DeviceManager';
import { keyFrameStatusAtom } from '../../device/core/modelStores';
import { InterfaceType } from '../../foundation/enums/interface';
import { ScreenType } from '../../foundation/enums/screen';
import { createAtom } from '../../foundation/stores/atom';
import { cueListAtom, mediaListAtom } from '../../foundation/stores/deskAtoms';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { presetsAtom } from '../../scenes/list/presets';
import { useScreenStore } from '../../screens/stores/screenStore';

type Lists<Name extends string> = Record<Name, readonly unknown[]>;

export interface AllModal {
  screens: Lists<'allScreen' | 'screenList'>;
  layers: Lists<'layerList' | 'mvrLayerList'>;
  inputs: Lists<'inputSource' | 'cropSource' | 'mosicSource'>;
  preset: Lists<'presetList'> & { setting: { keyFrameStatus?: boolean } };
  medias: Lists<'mediaList'>;
  cues: Lists<'cueList'>;
}

/** The business lists of the console, by section. They are kept in step while a view reads them. @owner stores */
export const allModalStore = createAtom<AllModal>('all-modal', {
  screens: { allScreen: [], screenList: [] },
  layers: { layerList: [], mvrLayerList: [] },
  inputs: { inputSource: [], cropSource: [], mosicSource: [] },
  preset: { setting: {}, presetList: [] },
  medias: { mediaList: [] },
  cues: { cueList: [] },
});

type Subscribe = (request: () => void) => () => void;

/**
 * The sections of the model, each with the data that it is made from, so that a drag of layers does not list all inputs
 * anew.
 */
const SOURCES: readonly (readonly [read: () => Partial<AllModal>, ...subscribe: Subscribe[]])[] = [
  [readScreens, (request) => useScreenStore.subscribe(request)],
  [readLayers, (request) => useEditorStore.subscribe(request)],
  [
    readInputs,
    (request) => useDeviceListStore.subscribe(request),
    (request) => deviceManager.watchSection(DeviceStoreKey.interfaceList, request),
  ],
  [readPresets, (request) => presetsAtom.subscribe(request), (request) => keyFrameStatusAtom.subscribe(request)],
  [() => ({ medias: { mediaList: mediaListAtom.get() } }), (request) => mediaListAtom.subscribe(request)],
  [() => ({ cues: { cueList: cueListAtom.get() } }), (request) => cueListAtom.subscribe(request)],
];

/** Keeps the model as the page's stores are. Gives the function that ends it. */
export const fillDataModel = (): (() => void) =>
  stopAll(
    ...SOURCES.flatMap(([read, ...subscribe]) => {
      const fill = () => allModalStore.set({ ...allModalStore.get(), ...read() });
      fill();
      const fillSoon = rateLimit(fill, COMMON_THROTTLE_INTERVAL, { leading: false });
      return [fillSoon.cancel, ...subscribe.map((each) => each(() => fillSoon()))];
    }),
  );

function readScreens() {
  const { allScreen, screenList } = useScreenStore.getState();
  return { screens: { allScreen, screenList } };
}

function readLayers() {
  const { layerList: layers, screenListModel } = useEditorStore.getState();
  const multiviewers = new Set(screenListModel.flatMap(({ type, guid }) => (type === ScreenType.MVR ? guid : [])));
  const isOfMultiviewer = ({ layerIdObj }: (typeof layers)[number]) => multiviewers.has(layerIdObj.screenGuid);
  const layerList = layers.filter((layer) => !isOfMultiviewer(layer));
  return { layers: { layerList, mvrLayerList: layers.filter(isOfMultiviewer) } };
}

function readInputs() {
  const inputs = useDeviceListStore
    .getState()
    .deviceList.flatMap(({ sn }) => readDeviceInterfaceList(sn).map((record) => ({ ...record, sn })))
    .filter(isInputConnector);
  const isMerged = ({ type }: (typeof inputs)[number]) => type === InterfaceType.MosaicSource;
  return {
    inputs: {
      inputSource: inputs.filter((input) => !isMerged(input)),
      cropSource: inputs.flatMap(({ sn, crops }) => crops.map((crop) => ({ ...crop, sn }))),
      mosicSource: inputs.filter(isMerged),
    },
  };
}

function readPresets() {
  return { preset: { setting: { keyFrameStatus: keyFrameStatusAtom.get() }, presetList: presetsAtom.get() } };
}
