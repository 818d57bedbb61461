import { expect, test } from 'vitest';
import { A, B, MAIN, startLiveLayers } from '../../../../tests/support/liveLayers';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import { putLayersAspectRatio } from '../../api/endpoints/layers';
import { LayerAspectRatio } from '../../foundation/enums/layer';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import { changeScreenShares } from '../model/changeScreenShares';
import { listMemberShares } from '../model/memberShares';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { screenColourSection } from './imageQuality';
import { physicalSizeSection } from './physicalSize';
import { screenThreeDSection } from './screenThreeD';

function listShares() {
  const state = useScreenStore.getState();
  return listMemberShares(state, state.allScreen.find(({ guid }) => guid === MAIN) ?? expect.unreachable());
}

test('only an accepted physical size frees the aspect ratios, on each device those of its own layers', async () => {
  const { device, service } = await startLiveLayers();
  const { Custom, SixteenToNine } = LayerAspectRatio;
  for (const sn of [A, B]) {
    const [layer] = readDeviceLayerList(sn).filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN);
    const { layerId } = layer ?? expect.unreachable();
    await putLayersAspectRatio([{ layerId, aspectRatio: SixteenToNine, locked: OnOff.on }], { sn });
  }
  const listFixed = () =>
    [A, B].map((sn) => {
      const layers = device(sn).layerList.filter(({ enable, layerIdObj }) => enable && layerIdObj.screenGuid === MAIN);
      return layers.filter(({ aspectRatio }) => aspectRatio.aspectRatio !== Custom).length;
    });
  const fixedBefore = listFixed();
  expect(Math.min(...fixedBefore)).toBeGreaterThan(0);

  const switchOn = () => physicalSizeSection.setting.set(listShares(), (size) => ({ ...size, enable: OnOff.on }));
  const endpoint = 'POST vexhub/screen/physical-size';
  service.faults.add({ kind: 'refusal', endpoint, code: ReplyCode.badParameter, times: 1 });
  expect(await switchOn()).toBe(false);
  expect(listFixed()).toEqual(fixedBefore);

  expect(await switchOn()).toBe(true);
  await expect.poll(listFixed).toEqual([0, 0]);
  // A size that was never set begins as that of the screen.
  for (const sn of [A, B]) {
    const held = device(sn).screenList.find(({ guid }) => guid === MAIN)?.physicalSize;
    expect(held).toEqual({ enable: OnOff.on, width: 3840, height: 1080 });
  }
  const [width, height] = readFields(physicalSizeSection, listShares());
  expect([width, height]).toMatchObject([{ min: 64, max: 38_400, value: 3840 }, { value: 1080 }]);
});

test('3D is set on every device of the screen', async () => {
  const { device } = await startLiveLayers();
  const set = (at: number, shown: unknown) => {
    const field = screenThreeDSection.fields[at] ?? expect.unreachable();
    return screenThreeDSection.setting.set(listShares(), changeField(field, shown) ?? expect.unreachable());
  };
  await screenThreeDSection.setting.set(listShares(), (old) => ({ ...old, threeDEnable: OnOff.on }));
  expect(await set(1, 1)).toBe(true);
  for (const sn of [A, B]) {
    const held = device(sn).screenList.find(({ guid }) => guid === MAIN)?.threeD;
    expect(held).toMatchObject({ threeDEnable: OnOff.on, eyePriority: 1 });
  }
});

test('the main device of a screen gets a request about it, in whatever order the screen names its devices', async () => {
  const { answer, device } = await startLiveLayers();
  for (const sn of [A, B]) {
    changeScreenShares(sn, (share) =>
      share.guid === MAIN ? { ...share, snList: [B, A], screenId: sn === A ? 1 : 9 } : share,
    );
  }
  await expect.poll(() => listShares().map(({ sn }) => sn)).toEqual([B, A]);
  expect(readScreen(MAIN)?.sn).toBe(A);
  expect(await screenThreeDSection.setting.set(listShares(), (old) => ({ ...old, emitterDelay: 7 }))).toBe(true);
  const sent = answer.mock.calls.flatMap(([one]) => (one.name === 'PUT screen/three-d' ? one : []));
  expect(sent).toMatchObject([{ headers: { ip: device(A).baseInfo.ip }, body: [{ screenId: 1, emitterDelay: 7 }] }]);
});

test('what a screen sends cannot be set while it has no outputs', async () => {
  await startLiveLayers();
  const empty = listShares().map((share) => ({ ...share, mosaic: { ...share.mosaic, outputs: [] } }));
  const settings = [physicalSizeSection, screenThreeDSection, screenColourSection];
  const obstacles = settings.map(({ setting }) => empty.map(setting.findObstacle));
  expect(new Set(obstacles.flat())).toEqual(new Set(['screen-empty-not-add-output']));
});
