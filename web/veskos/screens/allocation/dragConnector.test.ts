import '../../../../tests/support/drawnInProcess';
import { expect, onTestFinished, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { registerCanvasController, type ScreenCanvasController } from '../canvas/ScreenCanvasController';
import { useScreenStore } from '../stores/screenStore';
import { findConnector } from './connectors';
import { dragConnector } from './dragConnector';

vi.mock('../../foundation/logging/logger');

const A = 'SIM30006A';
const [MAIN, LEFT] = [`${A}-1`, `${A}-2`];

const at = (type: string, clientX: number) =>
  new window.PointerEvent(type, { clientX, clientY: 0, pointerId: 1, isPrimary: true });

/** Shows this screen alone, with the pointer always over one place. */
function putPointerOver(guid: string, replaces?: DeviceKey): void {
  const { screenList } = useScreenStore.getState();
  useScreenStore.setState({
    controlScreenList: screenList.filter(({ id }) => id === guid).map((screen) => ({ ...screen, domId: guid })),
  });
  const view = {
    getCanvasContext: () => ({ scale: 1 }),
    findDropTarget: () => ({ point: { x: 0, y: 0 }, replaces }),
  } as Partial<ScreenCanvasController> as ScreenCanvasController;
  onTestFinished(registerCanvasController(guid, view));
}

test.each([
  ['falls on the place that was shown', LEFT, false, true],
  ['does not fall on another screen', MAIN, false, false],
  ['does not replace an output', LEFT, true, false],
])('a connector that has rested %s', async (_, guid, isOnOutput, isDropped) => {
  await startLiveScreens();
  const connector = findConnector({ sn: A, interfaceId: 103 }) ?? expect.unreachable();
  const countOutputs = () => [MAIN, LEFT].map((one) => findScreen(one)?.mosaic.outputs.length ?? 0);
  const [main = 0, left = 0] = countOutputs();
  putPointerOver(LEFT);
  dragConnector(at('pointerdown', 0), connector);
  window.dispatchEvent(at('pointermove', 20));
  const [output] = findScreen(guid)?.mosaic.outputs ?? [];
  putPointerOver(guid, isOnOutput && output ? { sn: output.sn, id: output.interfaceId } : undefined);
  window.dispatchEvent(at('pointerup', 20));
  expect(findScreen(LEFT)?.mosaic.outputs.some(({ interfaceId }) => interfaceId === 103)).toBe(isDropped);
  expect(countOutputs()).toEqual([main, left + Number(isDropped)]);
});
