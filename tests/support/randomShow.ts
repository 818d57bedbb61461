// What a second operator may do to the screen "Main", each step chosen at random. Any step may be refused.
import { isStacked } from '../../simulator/model/layers/findLayers';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { LayerZOrderType } from '../../web/veskos/foundation/enums/layer';
import {
  PresetLoadType,
  SceneDisplayType,
  SwitchEffectType,
  TakeDirection,
} from '../../web/veskos/foundation/enums/presets';
import { OnOff, ScreenType } from '../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import type { OtherConsole } from './otherConsole';
import { A, B, MAIN } from './showBench';

export type Steps = Record<string, () => unknown>;
export type Lots = ReturnType<typeof createLots>;

export const SHORT_FADE = { type: SwitchEffectType.FADE, time: 200 };

const LAYER_STEPS = ['create', 'move', 'order', 'source', 'delete'];
const { PGM, PVW } = RegionFlag;

export function createLots(random: () => number) {
  const below = (limit: number) => Math.floor(random() * limit);
  const pick = <Item>(items: readonly Item[]): Item | undefined => items[below(items.length)];
  return {
    below,
    pick,
    /** A step by its name. Layers are edited more often than anything else, as in a show. */
    step: (steps: Steps) => pick(below(2) ? LAYER_STEPS : Object.keys(steps)) ?? '',
    device: () => (below(2) ? A : B),
    onOff: () => (below(2) ? OnOff.on : OnOff.off),
    region: () => (below(2) ? (PGM as RegionFlag.PGM) : (PVW as RegionFlag.PVW)),
    order: () => pick(Object.values(LayerZOrderType).filter((value) => typeof value === 'number')) as LayerZOrderType,
    source: () => ({ sourceId: 1 + below(6), sourceType: LayerSourceType.input }),
    name: () => `No ${below(1e6)}`,
    /** A place on this device's half of "Main". */
    window: (sn: string) => ({ x: (sn === A ? 0 : 1920) + below(600) * 2, y: below(300) * 2, width: 640, height: 360 }),
  };
}

/** Whether a screen was made by such a step, and is not one with which the show begins. */
export const isMadeScreen = ({ name }: { name: string }) => name.startsWith('No ');

export function listOtherSteps({ tryOther, device }: OtherConsole, lots: Lots): Steps {
  const screenGuidList = [MAIN];
  const transition = { screenGuid: MAIN, switchEffect: SHORT_FADE };
  const listPreview = (sn: string) =>
    device(sn).layerList.filter(
      (layer) => isStacked(layer) && layer.layerIdObj.screenGuid === MAIN && layer.layerIdObj.sceneType === PVW,
    );
  const onLayer = (act: (sn: string, layerId: number) => unknown) => () => {
    const sn = lots.device();
    const layer = lots.pick(listPreview(sn));
    if (layer) act(sn, layer.layerId);
  };
  const pickMadeGuid = () => lots.pick(device(A).screenList.filter(isMadeScreen))?.guid;

  return {
    create() {
      const sn = lots.device();
      const layerIdObj = { type: LayerTypeBit.normal, sceneType: PVW, attachScreenId: 1 };
      tryOther('PUT layers/create', {
        sn,
        body: [{ layerIdObj, source: { general: lots.source() }, window: lots.window(sn) }],
      });
    },
    move: onLayer((sn, layerId) => tryOther('PUT layers/window', { sn, body: [{ layerId, window: lots.window(sn) }] })),
    order: onLayer((sn, layerId) =>
      tryOther('PUT layers/zorder', { sn, body: [{ layerId, zorder: { type: 1, para: lots.order() } }] }),
    ),
    source: onLayer((sn, layerId) =>
      tryOther('PUT layers/source', { sn, body: [{ layerId, source: { general: lots.source() } }] }),
    ),
    delete: onLayer((sn, layerId) => tryOther('DELETE layers', { sn, body: [{ layerId }] })),

    save() {
      const kind = {
        loadType: PresetLoadType.absolute,
        type: SceneDisplayType.switchScene,
        sourceRegion: PVW,
      } as const;
      const head = { ...kind, serial: 1 + lots.below(9), name: lots.name() };
      const body = [A, B].map((sn) => {
        const layers = listPreview(sn).map(({ serial, layerIdObj }) => ({ serial, type: layerIdObj.type }));
        return { sn, data: { ...head, screens: [{ guid: MAIN, layers }] } };
      });
      tryOther('POST vexhub/preset/create', { body });
    },
    load() {
      const [wanted, targetRegion] = [lots.pick(device(A).presetList)?.serial, lots.region()];
      const body = [A, B].flatMap((sn) =>
        device(sn)
          .presetList.filter(({ serial }) => serial === wanted)
          .map(({ guid }) => ({ sn, data: { presetId: guid, targetRegion, auxiliary: { switchEffect: SHORT_FADE } } })),
      );
      tryOther('POST vexhub/preset/apply', { body });
    },

    cut: () => tryOther('POST vexhub/screen/cut', { body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM }] }),
    take: () => tryOther('POST vexhub/screen/take', { body: [transition] }),
    tbar: () =>
      tryOther('POST vexhub/screen/tbar', { body: [{ ...transition, percent: lots.pick([0, 30, 100, 100]) ?? 0 }] }),
    freeze: () => tryOther('POST vexhub/screen/freeze', { body: { screenGuidList, freeze: lots.onOff() } }),
    black: () => tryOther('POST vexhub/screen/ftb', { body: { screenGuidList, ftb: { enable: lots.onOff() } } }),

    mosaic() {
      const y = lots.below(50) * 2;
      const shares = [A, B].flatMap((sn) =>
        device(sn).screenList.flatMap((one) => (one.guid === MAIN ? { ...one, sn } : [])),
      );
      const mosaicList = shares.map(({ sn, mosaic }) => ({
        sn,
        mosaic: { ...mosaic, outputs: mosaic.outputs.map((output) => ({ ...output, pos: { ...output.pos, y } })) },
      }));
      const screenIdObj = shares[0]?.screenIdObj;
      if (screenIdObj) tryOther('PUT vexhub/screen/mosaic', { body: [{ guid: MAIN, screenIdObj, mosaicList }] });
    },
    createScreen: () =>
      tryOther('POST vexhub/screen/normal-create', {
        body: { snList: [A, B], name: lots.name(), type: ScreenType.normal },
      }),
    renameScreen: () =>
      tryOther('POST vexhub/screen/normal-update-name', { body: { guid: MAIN, name: `Main ${lots.below(1000)}` } }),
    deleteScreen() {
      const guid = pickMadeGuid();
      if (guid) tryOther('POST vexhub/screen/normal-delete', { body: { guidList: [guid] } });
    },
  };
}
