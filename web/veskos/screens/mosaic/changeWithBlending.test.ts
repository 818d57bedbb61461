/*
 * Drives changes of outputs on a screen with basic blending, and compares what the caller is told
 * with what the simulated service holds afterwards. The setup lets another console switch the
 * blending on, and a helper plays the operator who answers the question. Faults are added before
 * the change that has to meet them.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import type { EndpointName } from '../../api/contract/index';
import { closeProject, openProject } from '../../device/project/projectActions';
import { EdgeFusionMode, OnOff } from '../../foundation/enums/screen';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import type { ScreenDevice } from '../../foundation/types/screenRecord';
import { dropConnector } from '../allocation/dropConnector';
import { moveOutputs } from '../editor/moveOutputs';
import { changeOutputs } from './changeOutputs';
import { cropOutput } from './cropOutput';
import { outputQuestionAtom } from './outputQuestion';
import { syncScreenEdid } from './syncScreenEdid';

vi.mock('../../foundation/logging/logger');

const [A, MAIN] = ['SIM30006A', 'SIM30006A-1'];
const { basic, advanced } = EdgeFusionMode;

async function startBlended() {
  const page = await startLiveScreens();
  page.other('POST vexhub/screen/edge-fusion-mode', { body: [{ guid: MAIN, enable: OnOff.on, mode: basic }] });
  const isBlended = ({ screenInfo }: ScreenDevice) => screenInfo.edgeFusion.enable === OnOff.on;
  // The page must know of the blending before a test goes on. Until then a change would find no
  // basic blending and be made without a question.
  await expect.poll(() => findScreen(MAIN)?.deviceList.every(isBlended)).toBe(true);
  // Reads the service and not the page's store, so a change that is merely drawn does not count.
  // The result `[basic, [0]]` stands for basic mode and a single output at y 0.
  function readHeld() {
    const screen = page.service.state.devices[A]?.screenList.find(({ guid }) => guid === MAIN);
    return [screen?.edgeFusion.mode, screen?.mosaic.outputs.map(({ pos }) => pos.y)];
  }
  return { ...page, readHeld };
}

/**
 * Takes the change as a running promise, since it cannot settle before the question is answered.
 * The text is checked first, so that a different question fails the test and gets no answer.
 */
async function answer(outcome: Promise<boolean | undefined>, text: string, isAgreed: boolean) {
  await expect.poll(() => outputQuestionAtom.get()?.text).toContain(text);
  outputQuestionAtom.get()?.answer(isAgreed);
  return outcome;
}

test('an output of a blended screen moves only after a yes, and only when the mode has changed', async () => {
  const { service, toasts, readHeld } = await startBlended();
  // Each call adds 10 to the y that the output has by then, so two moves that succeed lead from 0
  // to 10 and 20.
  const move = () => changeOutputs(MAIN, (outputs) => moveOutputs(outputs, [`${A}_101`], { x: 0, y: 10 }));
  expect([await answer(move(), 'Moving it', false), readHeld()]).toEqual([false, [basic, [0]]]);

  // The switch to the advanced mode comes before the move. When it is refused, the move is not
  // made either, and the operator is told once.
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'POST vexhub/screen/edge-fusion-mode', times: 1 });
  expect([await answer(move(), 'Moving it', true), readHeld(), toasts.length]).toEqual([false, [basic, [0]], 1]);

  // No report tells the page of the new mode. The second move still has to go through unanswered,
  // so the page must have taken the mode over without the report.
  service.faults.add({ kind: 'dropReports', endpoint: 'POST vexhub/screen/edge-fusion-mode' });
  expect([await answer(move(), 'Moving it', true), readHeld()]).toEqual([true, [advanced, [10]]]);
  expect([await move(), readHeld()]).toEqual([true, [advanced, [20]]]);
});

// Both faults hit the move after the mode has been switched, and the caller gets false for both. A
// refusal is final, so the basic mode comes back. After a lost connection the move may still
// happen, so the advanced mode stays.
test.each([
  ['refuse the move', { kind: 'refusal', code: 8210 }, [basic, [0]]],
  ['may still make the move', { kind: 'disconnect' }, [advanced, [0]]],
] as const)(
  'a blended screen has the mode that fits when the devices %s for which it had to change',
  async (_, fault, held) => {
    const { service, readHeld } = await startBlended();
    service.faults.add({ ...fault, endpoint: 'PUT vexhub/screen/mosaic', times: 1 });
    const move = changeOutputs(MAIN, (outputs) => moveOutputs(outputs, [`${A}_101`], { x: 0, y: 10 }));
    expect([await answer(move, 'Moving it', true), readHeld()]).toEqual([false, held]);
  },
);

test('a screen whose blending another console ends during the question moves without it', async () => {
  const { other, service } = await startBlended();
  const move = changeOutputs(MAIN, (outputs) => moveOutputs(outputs, [`${A}_101`], { x: 0, y: 10 }));
  await expect.poll(() => outputQuestionAtom.get()?.text).toContain('Moving it');
  other('POST vexhub/screen/edge-fusion-mode', { body: [{ guid: MAIN, enable: OnOff.off, mode: basic }] });
  const isPlain = ({ screenInfo }: ScreenDevice) => screenInfo.edgeFusion.enable === OnOff.off;
  // The blending is looked up again after the answer, so the page must have heard of its end
  // before the yes is given. Otherwise the switch to advanced would turn it on again.
  await expect.poll(() => findScreen(MAIN)?.deviceList.every(isPlain)).toBe(true);
  expect(await answer(move, 'Moving it', true)).toBe(true);
  const held = service.state.devices[A]?.screenList.find(({ guid }) => guid === MAIN);
  expect([held?.edgeFusion.enable, held?.mosaic.outputs[0]?.pos.y]).toEqual([OnOff.off, 10]);
});

test.each<[string, EndpointName, () => Promise<boolean | undefined>]>([
  [
    'a new output',
    'PUT vexhub/screen/assess/edge-Fusion-mode',
    () => dropConnector({ guid: MAIN, connector: { sn: A, interfaceId: 103 } }),
  ],
  [
    'a crop',
    'POST vexhub/system/auxiliary/assess/screen-crop-mosaic',
    () => {
      const output = findScreen(MAIN)?.mosaic.outputs[0] ?? expect.unreachable();
      return cropOutput({ guid: MAIN, output, crop: { x: 0, y: 0, width: 640, height: 480 } });
    },
  ],
])('%s that the devices judge until another project is open is not made there', async (_, endpoint, change) => {
  const { service, readSent, toasts } = await startBlended();
  service.faults.add({ kind: 'delay', delayMs: 1000, endpoint, times: 1 });
  const outcome = change();
  // The project may close only once the request is under way, so that the delayed verdict arrives
  // after the reopening.
  await expect.poll(() => readSent(endpoint)).toHaveLength(1);
  const projectId = getCurrentProjectId() ?? expect.unreachable();
  closeProject();
  openProject(projectId);
  // The same project is opened again, so the screen is back under its guid with both shares.
  // Finding it by guid is therefore no proof that the change still belongs here.
  await expect.poll(() => findScreen(MAIN)?.deviceList).toHaveLength(2);
  expect([await outcome, readSent('PUT vexhub/screen/mosaic'), toasts]).toEqual([false, [], []]);
});

test('outputs that grow with their timing keep a blended screen regular, so nothing is asked', async () => {
  const { service, readHeld } = await startBlended();
  // The subscription also catches a question that opens and closes again, which a look at the atom
  // at the end would miss.
  const asked = vi.fn();
  onTestFinished(outputQuestionAtom.subscribe(asked));
  await syncScreenEdid(MAIN, { width: 1280, height: 720 }, []);
  const held = service.state.devices[A]?.screenList.find(({ guid }) => guid === MAIN)?.mosaic.outputs[0]?.pos;
  expect([asked.mock.calls, held, readHeld()[0]]).toEqual([[], { x: 0, y: 0, width: 1280, height: 720 }, basic]);
});

test('a new output is asked about only when it makes a blended screen irregular', async () => {
  const { readHeld } = await startBlended();
  expect(await dropConnector({ guid: MAIN, connector: { sn: A, interfaceId: 103 } })).toBe(true);
  // The first two outputs stand side by side at y 0. This point puts the third at y 1080, and two
  // above one make no regular grid. No output moves, so the question comes from the devices'
  // verdict.
  const addBelow = () =>
    dropConnector({ guid: MAIN, connector: { sn: A, interfaceId: 104 }, point: { x: 960, y: 1620 } });
  expect([await answer(addBelow(), 'irregularly', false), readHeld()]).toEqual([false, [basic, [0, 0]]]);
  expect([await answer(addBelow(), 'irregularly', true), readHeld()]).toEqual([true, [advanced, [0, 0, 1080]]]);
});
