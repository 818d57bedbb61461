// What the second operator may do beside the steps of every random show. Any step may be refused.
import { isStacked } from '../../../../simulator/model/layers/findLayers';
import type { DeviceState } from '../../../../simulator/model/state';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { SwitchEffectType } from '../../../../web/veskos/foundation/enums/presets';
import type { LayerRecord } from '../../../../web/veskos/foundation/types/layer';
import { A, B, LEFT_WING, MAIN } from '../../showBench';
import type { Stage, StepTable } from '../Stage';

const onLayer = (act: (stage: Stage, sn: string, layer: LayerRecord) => unknown) => (stage: Stage) => {
  const sn = stage.lots.device();
  const layers = stage.device(sn).layerList.filter(({ layerIdObj }) => {
    return layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW;
  });
  const layer = stage.lots.pick(layers.filter(isStacked));
  if (layer) act(stage, sn, layer);
};

const findMain = ({ screenList }: DeviceState) => screenList.find(({ guid }) => guid === MAIN);

export const OTHER_STEPS: StepTable = {
  border: onLayer(({ tryOther, lots }, sn, { layerId }) =>
    tryOther('PUT layers/border', { sn, body: [{ layerId, border: { size: { hWidth: 5 + lots.below(50) } } }] }),
  ),
  opacity: onLayer(({ tryOther, lots }, sn, { layerId }) =>
    tryOther('PUT layers/opacity', { sn, body: [{ layerId, opacity: lots.below(100) }] }),
  ),
  cutFill: onLayer(({ tryOther, lots }, sn, { layerId }) =>
    tryOther('PUT layers/cut-fill-switch', { sn, body: [{ layerId, cutFill: { enable: lots.onOff() } }] }),
  ),
  pgmEdit: ({ tryOther, lots }) =>
    tryOther('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: MAIN, pgmEdit: lots.onOff() }] }),

  inputPicture({ tryOther, device, lots }) {
    const { imageQuality, interfaceId } = device(A).interfaceList[0] ?? {};
    if (!interfaceId) return;
    const body = [{ interfaceId, imageQuality: { ...imageQuality, saturation: lots.below(100) } }];
    tryOther('PUT interface/image-quality', { sn: A, body });
  },
  screenPicture({ tryOther, device, lots }) {
    const saturation = lots.below(100);
    for (const sn of [A, B]) {
      const body = { ...findMain(device(sn))?.imageQuality, saturation };
      tryOther('PUT screen/image-quality', { sn, guid: MAIN, body });
    }
  },
  testPattern({ tryOther, device, lots }) {
    const { screenId, testPattern } = findMain(device(A)) ?? {};
    if (!screenId) return;
    const body = [{ screenId, testPattern: { ...testPattern, enable: lots.onOff() } }];
    tryOther('PUT screen/test-pattern', { sn: A, guid: MAIN, body });
  },
  deletePreset({ tryOther, device, lots }) {
    const serial = lots.pick(device(A).presetList)?.serial;
    const body = [A, B].map((sn) => {
      const own = device(sn).presetList.filter((one) => one.serial === serial);
      return { sn, data: own.map(({ guid }) => guid) };
    });
    tryOther('POST vexhub/preset/delete', { body: body.filter(({ data }) => data.length > 0) });
  },

  /** Fades another screen of one of the devices, which is no reason for anything to wait. */
  wingTake: ({ tryOther }) =>
    tryOther('POST vexhub/screen/take', {
      body: [{ screenGuid: LEFT_WING, switchEffect: { type: SwitchEffectType.FADE, time: 2000 } }],
    }),

  /** For the page, a small desk is somebody else, since it switches by itself. */
  smallCut: ({ smallDesk }) => smallDesk.press('functions', 'CUT'),
  smallTake: ({ smallDesk }) => smallDesk.press('functions', 'TAKE'),
  smallLoad({ smallDesk, lots }) {
    const key = lots.pick(smallDesk.read().keys.presets.filter(({ label }) => label));
    if (key) smallDesk.press('presets', key.position);
  },
  smallTbar: ({ smallDesk, lots }) => smallDesk.moveTbar(lots.pick([0, 40, 100, 100]) ?? 0),
};
