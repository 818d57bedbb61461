import { deviceManager } from '../../../../web/veskos/device/core/DeviceManager';
import { findUnanswered } from '../../../../web/veskos/device/reread/drawnAhead';
import { SHOW_SECTIONS } from '../../../../web/veskos/device/reread/missedReports';
import { LayerTypeBit } from '../../../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import { DeviceStoreKey } from '../../../../web/veskos/foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceScreenList } from '../../../../web/veskos/foundation/stores/readDeviceSections';
import type { LayerRecord, ScreenResources } from '../../../../web/veskos/foundation/types/layer';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { presetsAtom } from '../../../../web/veskos/scenes/list/presets';
import { isLoadingToAir } from '../../../../web/veskos/scenes/load/PresetLoad';
import { useScreenStore } from '../../../../web/veskos/screens/stores/screenStore';
import { loadWithoutStoring } from '../../liveReports';
import { A, B } from '../../showBench';
import type { MakeCheck, Stage } from '../Stage';
import { pass, runOut } from '../virtualTime';
import { listDifferences } from './listDifferences';

type Layer = LayerRecord & { sn: string };

/** The cursor of a colour pick is drawn by who picks, and the page does not keep it. */
const withoutCursor = (layer: Layer) => ({ ...layer, cutout: { ...layer.cutout, cursor: undefined } });

/** Each new screen has backgrounds that are switched off. */
const isInUse = ({ layerIdObj, enable }: Layer) => layerIdObj.type !== LayerTypeBit.bkg || enable === OnOff.on;

const byId = (layers: readonly Layer[]) =>
  Object.fromEntries(layers.filter(isInUse).map((one) => [one.layerId, withoutCursor(one)]));

/**
 * What a desk shows on its keys, and what its knobs and faders move. After a switch or load of which no report has told,
 * the service has forgotten on which keys the layers lay, and they may lie on others as soon as the desk connects anew.
 */
function readDesk(desk: Stage['desk'], mayHaveMissed: boolean) {
  const { keys, knobs, faders } = desk.read();
  const lights = Object.entries(keys).map(([area, list]) => {
    const isAnywhere = mayHaveMissed && area === 'layers';
    const shown = list.flatMap(({ label, light }, at) => (label ? `${isAnywhere ? '' : at} ${label} ${light}` : []));
    return [area, isAnywhere ? shown.toSorted() : shown];
  });
  return { ...Object.fromEntries(lights), controls: [...knobs, ...faders].map(({ boundTo }) => boundTo) };
}

/** Nobody tells the page of a switch or load that ends while the project, its devices or the connection are away. */
const IS_AWAY = /^(reopenProject|devicesLeave|disconnect|restart)$/;

/** The sections that are compared with a word of their own, and the effect of takes that name none: nobody sees it. */
const NOT_COMPARED: readonly string[] = ['layerList', 'screenList', 'presetList', 'switchEffectInfo'];

/** The places for layers. A screen without outputs has none, whether it is listed or not. */
const listPlaces = (resources: unknown) =>
  (resources as ScreenResources[]).filter((one) => one.resources.some(({ subcards }) => subcards.length > 0));

/** At rest the page, the command worker and the lights of the desk are as the devices. */
export const knowsItsDevices: MakeCheck = (stage) => {
  /** Whether reports were lost. Only what a show needs is read again without one. */
  let isBlind = false;
  let wasAway = false;
  return {
    onStep({ name }) {
      isBlind ||= stage.losesReports();
      wasAway ||= IS_AWAY.test(name);
    },
    async atRest() {
      const { device, other, report, desk, smallDesk } = stage;
      const compare = (what: string, shown: unknown, real: unknown) => {
        const differences = listDifferences(shown, real);
        if (differences.length > 0) report(`at rest: ${what} differs`, differences);
      };
      const editor = useEditorStore.getState();
      // No report tells of a T-bar, and a device is seldom read again without one.
      const withoutTbar = (list: readonly object[] = []) => list.map((one) => ({ ...one, tbar: undefined }));
      for (const sn of [A, B]) {
        // Such a device would never be read again.
        if (findUnanswered(sn) !== undefined) report('at rest: the page still waits for an answer', { sn });
        const { baseInfo, layerList } = device(sn);
        compare('status', readDeviceBaseInfo(sn)?.status, baseInfo.status);
        const layers = editor.layerList.filter((one) => one.sn === sn);
        compare('layers', byId(layers), byId(layerList.map((one) => ({ ...one, sn }))));
        const screens = other('GET screen/detail', { sn }).list;
        compare('screens', withoutTbar(readDeviceScreenList(sn)), withoutTbar(screens));
        const presets = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.presetList);
        compare('presets', presets, other('GET preset', { sn }).list);

        const fresh = await runOut(loadWithoutStoring(sn));
        for (const [key, real] of Object.entries(fresh)) {
          if (isBlind && !SHOW_SECTIONS.includes(key as DeviceStoreKey)) continue;
          const shown = deviceManager.getDeviceStoreByKey(sn, key as DeviceStoreKey);
          if (key === DeviceStoreKey.screenResources) compare('places', listPlaces(shown), listPlaces(real));
          else if (!NOT_COMPARED.includes(key)) compare(key, shown, real);
        }
      }
      compare('loading', isLoadingToAir(), false);
      const unread = presetsAtom.get().filter(({ sceneInfoList }) => !sceneInfoList.every(({ detail }) => detail));
      compare('presets without details', unread, []);
      compare('drafts', useScreenStore.getState().mosaicDrafts, {});

      // The desks are told only of changes. They must end as those that are told everything anew.
      const desks = { 'the desk': desk, 'the small desk': smallDesk };
      const read = (one: Stage['desk']) => readDesk(one, isBlind || wasAway);
      const before = Object.entries(desks).map(([name, one]) => ({ name, one, shown: read(one) }));
      for (const { one } of before) one.connect();
      await pass(3000);
      for (const { name, one, shown } of before) compare(name, shown, read(one));
    },
  };
};
