import '../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { A, B, MAIN, startLiveLayers } from '../../../../tests/support/liveLayers';
import { askOperator } from '../../api/changes/askOperator';
import { putScreenThumbTiming } from '../../api/endpoints/screenOutput';
import { closeProject, openProject } from '../../device/project/projectActions';
import { findInterface } from '../../device/timing/connectorLabel';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import { changeScreenShares } from '../model/changeScreenShares';
import { readScreen } from '../stores/screenStore';
import { ConnectorColourSection } from './OutputColourSections';

vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => true) }));

afterEach(cleanup);

test('a colour that a connector cannot carry is refused without a question about the audience', async () => {
  const { device, toasts, readSent } = await startLiveLayers();
  const screenId = device(A).screenList.find(({ guid }) => guid === MAIN)?.screenId ?? 0;
  await putScreenThumbTiming([{ screenId, thumbTiming: { width: 3840, height: 2160, frame: 60 } }], {
    sn: A,
    screenGuid: MAIN,
  });
  const output = readScreen(MAIN)?.mosaic.outputs.find(({ sn }) => sn === A) ?? expect.unreachable();
  await expect.poll(() => findInterface(A, output.interfaceId)?.presetThumbTiming.width).toBe(3840);
  render(<ConnectorColourSection screen={readScreen(MAIN) ?? expect.unreachable()} />);
  fireEvent.mouseDown(screen.getByRole('combobox', { name: 'device-attribute-bitDepth' }));
  fireEvent.click(await screen.findByTitle(/12/));
  await expect.poll(() => toasts.join()).toContain('OUT');
  expect([vi.mocked(askOperator).mock.calls, readSent('PUT interface/color-depth')]).toEqual([[], []]);
});

test('a colour that a device still judges at the end of a project does not come to the next one', async () => {
  const { readSent, service } = await startLiveLayers();
  const endpoint = 'POST interface/thumbtiming-check' as const;
  service.faults.add({ kind: 'delay', delayMs: 1000, endpoint, times: 2 });
  render(<ConnectorColourSection screen={readScreen(MAIN) ?? expect.unreachable()} />);
  fireEvent.mouseDown(screen.getByRole('combobox', { name: 'device-attribute-bitDepth' }));
  fireEvent.click(await screen.findByTitle(/10/));
  await expect.poll(() => readSent(endpoint)).toHaveLength(2);
  const projectId = getCurrentProjectId() ?? expect.unreachable();
  cleanup();
  closeProject();
  openProject(projectId);
  await setTimeout(2000);
  expect(readSent('PUT interface/color-depth')).toEqual([]);
});

test('a connector that another console takes off the screen during the question keeps its colour', async () => {
  const { device, readSent } = await startLiveLayers();
  vi.mocked(askOperator).mockImplementationOnce(async () => {
    changeScreenShares(A, (share) => ({ ...share, mosaic: { ...share.mosaic, outputs: [] } }));
    return true;
  });
  render(<ConnectorColourSection screen={readScreen(MAIN) ?? expect.unreachable()} />);
  fireEvent.mouseDown(screen.getByRole('combobox', { name: 'device-attribute-bitDepth' }));
  fireEvent.click(await screen.findByTitle(/10/));
  const readDepth = () => device(B).interfaceList.find(({ interfaceId }) => interfaceId === 101)?.colorDepth.preset;
  await expect.poll(readDepth).toBe(10);
  expect(readSent('PUT interface/color-depth')).toHaveLength(1);
});
