import { expect, test } from 'vitest';
import { A, B, MAIN, startLiveLayers } from '../../../../tests/support/liveLayers';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import type { Section } from '../../../kit/form/section';
import { putScreenThumbTiming } from '../../api/endpoints/screenOutput';
import { ColorDepth, ColorSpace, DynamicRangeMode } from '../../foundation/enums/colour';
import { listMemberShares } from '../model/memberShares';
import type { ScreenShare } from '../model/screenSetting';
import { useScreenStore } from '../stores/screenStore';
import { colorDepthSection, colorSpaceSection, dynamicRangeSection, hdrSection } from './screenColour';

const ULTRA_HD = { width: 3840, height: 2160, frame: 60 };

function listShares(): ScreenShare[] {
  const state = useScreenStore.getState();
  const screen = state.allScreen.find(({ guid }) => guid === MAIN) ?? expect.unreachable();
  return listMemberShares(state, screen);
}

const listRows = <Value>(section: Section<ScreenShare, Value>) =>
  readFields(section, listShares()).map(({ field, value }) => [field.path, value]);

function choose<Value>(section: Section<ScreenShare, Value>, shown: unknown, row = 0): Promise<boolean> {
  const [field] = section.fields.slice(row);
  const change = field && changeField(field, shown);
  return section.setting.set(listShares(), change ?? expect.unreachable());
}

test('a colour that an output cannot carry is withheld and the connector named; the others reach both devices', async () => {
  const { device, toasts } = await startLiveLayers();
  const heldBy = (sn: string) => device(sn).screenList.find(({ guid }) => guid === MAIN);
  const screenId = heldBy(A)?.screenId ?? 0;
  await putScreenThumbTiming([{ screenId, thumbTiming: ULTRA_HD }], MAIN, { sn: A });
  await expect.poll(() => listShares()[1]?.thumbTiming.width).toBe(3840);

  expect(await choose(colorDepthSection, ColorDepth.bit12)).toBe(false);
  expect(toasts.join()).toContain('OUT 1-1');
  expect(heldBy(A)?.colorDepth.preset).toBe(ColorDepth.bit8);
  expect(listRows(colorDepthSection)).toEqual([['preset', ColorDepth.bit8]]);

  // HDR needs 10 bits, for which there is room once the colours are subsampled.
  expect(await choose(dynamicRangeSection, DynamicRangeMode.HDR10)).toBe(false);
  expect(await choose(colorSpaceSection, ColorSpace.YCbCr422)).toBe(true);
  expect(await choose(dynamicRangeSection, DynamicRangeMode.HDR10)).toBe(true);
  for (const sn of [A, B]) {
    expect(heldBy(sn)).toMatchObject({ colorSpace: { preset: 2 }, dynamicRange: { preset: DynamicRangeMode.HDR10 } });
  }
});

test('each dynamic range has fields of its own, and the gamma of SDR never lands in the HLG peak', async () => {
  const { device } = await startLiveLayers();
  const readHdr = () => device(B).screenList.find(({ guid }) => guid === MAIN)?.hdr;
  const hlgBefore = readHdr()?.hlg;
  expect(listRows(hdrSection)).toEqual([['sdr.gamma', 2.2]]);
  const gammaRow = hdrSection.fields.length - 1;
  expect(await choose(hdrSection, 2.6, gammaRow)).toBe(true);
  expect(readHdr()).toMatchObject({ sdr: { gamma: 2.6 }, hlg: hlgBefore });

  await choose(dynamicRangeSection, DynamicRangeMode.HDR10);
  expect(listRows(hdrSection).map(([path]) => path)).toEqual(['hdr10.toneMapping', 'hdr10.maxcll.presetMaxcll']);
  await choose(hdrSection, true);
  expect(listRows(hdrSection).map(([path]) => path)).toEqual(['hdr10.toneMapping', 'hdr10.peakLuminance']);
  await choose(dynamicRangeSection, DynamicRangeMode.HLG);
  expect(listRows(hdrSection)).toEqual([['hlg.peakLuminance', hlgBefore?.peakLuminance]]);
});
