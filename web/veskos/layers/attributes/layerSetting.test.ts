import { expect, test } from 'vitest';
import { A, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { send } from '../../api/client/send';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { layerEditsSettled } from '../actions/editsUnderWay';
import { layerHistoryAtom, redoLayerEdit, undoLayerEdit } from '../history/layerHistory';
import { layerSetting } from './layerSetting';

const border = layerSetting('border', {
  send: (body, seq, { sn }) => send('PUT layers/border', { body, seq, sn }),
  tag: DeviceReportTag.tag08110E,
});

const toWidth = (hWidth: number) => (old: ReturnType<typeof border.read>) => ({
  ...old,
  size: { ...old.size, hWidth },
});
const widthOf = (name: string) => shown(name).border.size.hWidth;
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

test('a drag over two devices is one step of the history, and a slow device leaves no trail', async () => {
  const page = await startLiveLayers();
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/border', sn: A, delayMs: 300 });
  const gesture = border.begin(['Keynote', 'Panel'].map(shown));
  for (let width = 1; width <= 60; width++) {
    gesture.move(toWidth(width));
    expect(widthOf('Keynote')).toBe(width);
    await wait(10);
  }
  void gesture.end();
  expect(await layerEditsSettled()).toBe(true);
  expect(['Keynote', 'Panel'].map((name) => page.held(name)?.border.size.hWidth)).toEqual([60, 60]);
  expect(page.readSent('PUT layers/border').length).toBeLessThan(14);

  await page.expectTruePicture();
  await undoLayerEdit();
  expect(['Keynote', 'Panel'].map((name) => page.held(name)?.border.size.hWidth)).toEqual([4, 4]);
  expect(layerHistoryAtom.get()).toEqual({ canUndo: false, canRedo: true });
  await redoLayerEdit();
  expect(['Keynote', 'Panel'].map(widthOf)).toEqual([60, 60]);
  await page.expectTruePicture();
});
