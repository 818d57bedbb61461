import '../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A, B } from '../../../../tests/support/showBench';
import { putNodeMvrCard } from '../../api/endpoints/nodeCards';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { SourceLinkMode } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { Timing } from '../../foundation/types/timing';
import { findMvrCard, MvrCardSection } from './MvrCardSection';
import { applyMvrCardChoice } from './mvrCardSettings';

const MVR_SLOT = 10;

afterEach(cleanup);

test('a card shows its own timing, not that of a shared input which names the same slot of another device', async () => {
  await startLiveConsole();
  deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (list) => {
    const [input] = list ?? [];
    if (!input) return list;
    const presetThumbTiming = { ...input.presetThumbTiming, width: 3840, height: 2160 };
    const linkInfo = { ...input.linkInfo, isLink: SourceLinkMode.link };
    const shared = { ...input, interfaceId: 9001, slotId: MVR_SLOT, presetThumbTiming, linkInfo };
    return [shared, ...(list ?? [])];
  });
  const { container } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  await expect.poll(() => container.textContent).toContain('1920 × 1080');
});

test('a card that answers late does not lend its settings to the card of another device', async () => {
  const { service } = await startLiveConsole();
  const card = findMvrCard(A, MVR_SLOT) ?? expect.unreachable();
  await putNodeMvrCard({ slotId: MVR_SLOT, modelId: card.modelId, aspectRatio: 1 }, { sn: A });
  service.faults.add({ kind: 'delay', endpoint: 'GET node/mvr/card', sn: A, delayMs: 300, times: 1 });
  const { container, rerender } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  rerender(<MvrCardSection sn={B} slot={MVR_SLOT} />);
  await expect.poll(() => container.textContent).toContain('mvr-action-fill');
  await setTimeout(500);
  expect(container.textContent).toContain('mvr-action-fill');
});

test('a card whose answer was lost is read again, so that nothing is missing from its settings', async () => {
  const { service } = await startLiveConsole();
  service.faults.add({ kind: 'disconnect', endpoint: 'GET node/mvr/card', sn: A, times: 1 });
  const { container } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  await expect.poll(() => container.textContent).toContain('1920 × 1080');
  expect(container.textContent).not.toContain('mvr-action');
  await expect.poll(() => container.textContent).toContain('mvr-action-fill');
});

test('a card whose device was away is read again when that is back', async () => {
  const { service } = await startLiveConsole();
  service.cause(A, 'condition', { online: 0 });
  await expect.poll(() => deviceManager.canLoad(A)).toBe(false);
  const { container } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  await expect.poll(() => container.textContent).toContain('1920 × 1080');
  service.cause(A, 'condition', { online: 1 });
  await expect.poll(() => container.textContent).toContain('mvr-action-fill');
  // What it has told stays when it goes again.
  service.cause(A, 'condition', { online: 0 });
  await expect.poll(() => deviceManager.canLoad(A)).toBe(false);
  await setTimeout(300);
  expect(container.textContent).toContain('mvr-action-fill');
});

test('a card offers only the resolutions that its connector carries now', async () => {
  await startLiveConsole();
  render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  const findResolution = () => screen.findByRole('combobox', { name: 'device-attribute-resolution' });
  const listOffered = () => document.querySelectorAll('[title="2560 × 1440"]').length;
  fireEvent.mouseDown(await findResolution());
  await expect.poll(listOffered).toBeGreaterThan(0);
  const setCapacity = (capacity: ConnectorCapacity) =>
    act(() =>
      deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (list) =>
        list?.map((one) => {
          const { auxiliaryInfo, slotId } = one;
          const connectorInfo = { ...auxiliaryInfo.connectorInfo, capacity };
          return slotId === MVR_SLOT ? { ...one, auxiliaryInfo: { ...auxiliaryInfo, connectorInfo } } : one;
        }),
      ),
    );
  setCapacity(ConnectorCapacity.SL);
  await expect.poll(listOffered).toBe(0);
});

test('a card that has not answered yet is shown with what was chosen for it', async () => {
  const { service } = await startLiveConsole();
  const { slotId, modelId } = findMvrCard(A, MVR_SLOT) ?? expect.unreachable();
  service.faults.add({ kind: 'delay', endpoint: 'PUT node/mvr/card', delayMs: 200, times: 1 });
  const before = { resolution: '', rate: '', mode: 0, layerAction: 0 };
  const target = { sn: A, slotId, modelId, entries: [], timing: {} as Timing };
  const applied = applyMvrCardChoice(target, before, { ...before, layerAction: 1 });
  const { container } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  expect(await applied).toBe(true);
  await expect.poll(() => container.textContent).toContain('mvr-action-keep-shape');
});

test('a card that takes a change late does not hide the one to which the operator has turned', async () => {
  const { service } = await startLiveConsole();
  const { container, rerender } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  fireEvent.mouseDown(await screen.findByRole('combobox', { name: 'mvr-action' }));
  fireEvent.click(await screen.findByTitle('mvr-action-keep-shape'));
  service.faults.add({ kind: 'delay', endpoint: 'PUT node/mvr/card', delayMs: 300, times: 1 });
  fireEvent.click(container.querySelector('[data-mvr="apply"]') ?? expect.unreachable());
  rerender(<MvrCardSection sn={B} slot={MVR_SLOT} />);
  await expect.poll(() => container.textContent).toContain('mvr-action-fill');
  await setTimeout(500);
  expect(container.textContent).toContain('mvr-action-fill');
});

test('what was chosen for a card stays until it is applied, while another console gives it a new timing', async () => {
  await startLiveConsole();
  const { container } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  fireEvent.mouseDown(await screen.findByRole('combobox', { name: 'mvr-action' }));
  fireEvent.click(await screen.findByTitle('mvr-action-keep-shape'));
  act(() =>
    deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (list) =>
      list?.map((one) => {
        const presetThumbTiming = { ...one.presetThumbTiming, width: 2560, height: 1440 };
        return one.slotId === MVR_SLOT ? { ...one, presetThumbTiming } : one;
      }),
    ),
  );
  await expect.poll(() => container.textContent).toContain('2560 × 1440');
  expect(container.textContent).toContain('mvr-action-keep-shape');
});

test('what was chosen for a card waits there while another one is shown, until it is refused', async () => {
  const { service, other } = await startLiveConsole();
  const { modelId } = findMvrCard(A, MVR_SLOT) ?? expect.unreachable();
  other('PUT node/mvr/card', { sn: A, body: { slotId: MVR_SLOT, modelId, aspectRatio: 1 } });
  const { container, rerender } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  const untilShown = (action: string) => expect.poll(() => container.textContent).toContain(action);
  const findApply = () => container.querySelector<HTMLButtonElement>('[data-mvr="apply"]') ?? expect.unreachable();
  async function lookAway() {
    rerender(<MvrCardSection sn={B} slot={MVR_SLOT} />);
    await untilShown('mvr-action-fill');
    expect(findApply().disabled).toBe(true);
    rerender(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  }
  await untilShown('mvr-action-keep-shape');
  fireEvent.mouseDown(await screen.findByRole('combobox', { name: 'mvr-action' }));
  fireEvent.click(await screen.findByTitle('mvr-action-fill'));
  await lookAway();
  await untilShown('mvr-action-fill');
  expect(findApply().disabled).toBe(false);

  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'PUT node/mvr/card', times: 1 });
  fireEvent.click(findApply());
  await untilShown('mvr-action-keep-shape');
  await lookAway();
  await untilShown('mvr-action-keep-shape');
});

test('a card that another console has set while the connection to the service was lost is read again', async () => {
  const { simulator, other } = await startLiveConsole();
  const { modelId } = findMvrCard(A, MVR_SLOT) ?? expect.unreachable();
  const { container } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  await expect.poll(() => container.textContent).toContain('mvr-action-fill');
  simulator.sockets.disconnectAll();
  await expect.poll(() => serviceConnectionAtom.get().state).toBe('lost');
  other('PUT node/mvr/card', { sn: A, body: { slotId: MVR_SLOT, modelId, aspectRatio: 1 } });
  await expect.poll(() => container.textContent, { timeout: 5000 }).not.toContain('mvr-action-fill');
});

test('the form of a card whose removal was not reported goes when the device refuses to read the card', async () => {
  const { service } = await startLiveConsole();
  service.faults.add({ kind: 'disorder', seed: 1, maxDelayMs: 0, twicePercent: 0, lostPercent: 100 });
  service.cause(A, 'card', { slotId: MVR_SLOT, online: SubcardOnlineState.pullOut });
  const { container } = render(<MvrCardSection sn={A} slot={MVR_SLOT} />);
  await expect.poll(() => findMvrCard(A, MVR_SLOT)).toBeUndefined();
  await expect.poll(() => container.textContent).toBe('');
});
