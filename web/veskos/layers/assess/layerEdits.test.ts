import { expect, onTestFinished, test, vi } from 'vitest';
import { A, keyOf, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { LayerScaleMode } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { deleteLayers } from '../actions/deleteLayers';
import { borderSection } from '../attributes/borderSection';
import { cropSetting } from '../attributes/cropSection';
import { cutFillSetting } from '../attributes/cutFill';
import { opacitySetting } from '../attributes/effectSections';
import { flipSetting } from '../attributes/flipSection';
import { keyingSetting } from '../attributes/keyingSection';
import { shadowSetting } from '../attributes/shadowSection';
import { runLayerEdits, undoLayerEdit } from '../history/layerHistory';
import { changeScaleModes } from '../placement/scaleMode';
import * as askPlugin from './context/askPlugin';
import { AssessPluginRegistry } from './plugin/AssessPluginRegistry';
import { loadAssessPlugin } from './plugin/loadAssessPlugin';

vi.mock('./plugin/moduleFrame', () => import('../../../../tests/support/moduleThread'));

const layer = () => [shown('Keynote')];
const on = <Value extends object>(value: Value) => ({ ...value, enable: OnOff.on });
const off = <Value extends object>(value: Value) => ({ ...value, enable: OnOff.off });

const EDITS: Record<string, () => Promise<boolean>> = {
  border: () => borderSection.setting.set(layer(), on),
  shadow: () => shadowSetting.set(layer(), (shadow) => ({ ...shadow, general: on(shadow.general) })),
  opacity: () => opacitySetting.set(layer(), () => 40),
  crop: () => cropSetting.set(layer(), (crop) => ({ ...crop, enable: OnOff.on, widthRatio: 50_000 })),
  flip: () => flipSetting.set(layer(), (general) => ({ ...general, flipType: 1 })),
  keying: () => keyingSetting.set(layer(), on),
  'no keying': () => keyingSetting.set(layer(), off),
  'cut and fill': () => cutFillSetting.set(layer(), on),
  'no cut and fill': () => cutFillSetting.set(layer(), off),
  'scale mode': () => runLayerEdits(layer(), [changeScaleModes(layer(), () => LayerScaleMode.followCanvas)]),
  'a deletion that is taken back': async () => {
    await deleteLayers([keyOf(shown('Presenter'))]);
    return undoLayerEdit();
  },
};

test('the plug-in judges every edit of layers, without a question to the service', async () => {
  const { service, simulator } = await startLiveLayers();
  vi.stubGlobal('location', { origin: simulator.httpUrl });
  onTestFinished(() => {
    AssessPluginRegistry.getInstance().clearAll();
    vi.unstubAllGlobals();
  });
  expect(await loadAssessPlugin(A)).toBe(true);
  const judged = vi.spyOn(askPlugin, 'runLayerAssess');
  const answer = vi.spyOn(service, 'answer');
  for (const [name, edit] of Object.entries(EDITS)) {
    judged.mockClear();
    expect(await edit(), name).toBe(true);
    await untilSent();
    expect(judged.mock.calls.length > 0, name).toBe(!name.startsWith('no '));
  }
  const asked = answer.mock.calls.map(([{ name }]) => name).filter((name) => name.includes('/assess/'));
  expect(asked).toEqual([]);
  expect(answer).toHaveBeenCalled();
});
