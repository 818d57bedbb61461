/*
 * Runs the content of one linked pair against a live console and checks sharing, withdrawing and
 * the questions asked before it. `openSharing` brings each test to the same start: one group named
 * Stage, with input 1 of each device shared to the other. Ticks are mostly written straight into
 * the link group store, while the commands are clicked. Faults and changes from the service then
 * show what survives a refusal, a late answer or a change of project.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { pause } from '../../../common/pause';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { handleEditConfirm, setSelectGroup, shareLinkSources } from '../../device/link/linkGroupCommands';
import { NO_LINK_GROUP, useLinkGroupStore } from '../../device/link/linkGroupStore';
import { buildLinkGroups, toLinkSelection } from '../../device/link/linkGroups';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { LinkSourceContent } from './LinkSourceContent';

// Pictures need a real browser.
vi.mock('../../inputs/live/SourcePicture', () => ({ SourcePicture: () => null }));

const [A, B] = ['SIM30006A', 'SIM30006B'];

afterEach(cleanup);

/** Opens the page of two linked devices, which share one input each. */
async function openSharing() {
  // The steps depend on each other: the group must show up in the device list before inputs are
  // shared, and both shares must have arrived before the page is drawn.
  const console = await startLiveConsole();
  const selectedDevices = [A, B].map((sn) => ({ sn }));
  const edit = { linkName: 'Stage', isEdit: false, currentGroupName: '', selectedLinkInfo: NO_LINK_GROUP };
  await handleEditConfirm({ ...edit, selectedDevices, onSuccess() {} });
  const readGroups = () => buildLinkGroups(useDeviceListStore.getState().deviceList);
  // Groups are built from the device list, so the poll waits until that list tells of the new
  // group.
  await expect.poll(() => readGroups().length).toBe(1);
  for (const sn of [A, B]) await shareLinkSources([1], sn);
  // `getLinkedInterfaces` gives what a device has received from its partner, so a length of 1 on
  // each side means that both shares got across.
  await expect.poll(() => [A, B].map((sn) => getLinkedInterfaces(sn).length)).toEqual([1, 1]);
  const [group] = readGroups();
  // The list of groups, which normally keeps one selected, is not rendered here, so the selection
  // is made by hand.
  setSelectGroup(group && toLinkSelection(group));
  // The store is shared by the tests of this file, so the selection must not outlive the test.
  onTestFinished(() => setSelectGroup());

  await setPageLanguage(LocaleId.enUS);
  render(<LinkSourceContent obstacle={undefined} onEditGroup={() => {}} />, { wrapper: PageLanguageProvider });
  const click = async (selector: string) => {
    const find = () => document.querySelector<HTMLButtonElement>(`${selector}:not(:disabled)`);
    await expect.poll(find).not.toBeNull();
    fireEvent.click(find() as HTMLButtonElement);
  };
  return { ...console, click };
}

test('when one of two devices keeps its shared inputs, another try is about that device only', async () => {
  const { service, readSent, click } = await openSharing();
  await click('[data-command=batch-shared]');
  // The ticks come after the batch button, because starting a batch empties the selection.
  useLinkGroupStore.getState().setSelectedLinkSource({ [A]: [1], [B]: [1] });
  await click('[data-command=withdraw]');
  // Only B refuses, and only once, so that the second try can succeed.
  service.faults.add({ kind: 'refusal', endpoint: 'DELETE interface/link-share', sn: B, code: 77, times: 1 });
  const countSent = () => readSent('DELETE interface/link-share').length;
  await click('[role=dialog] .ant-btn-primary, [role=alertdialog] .ant-btn-primary');
  // One request goes to each device that has something ticked, so two are sent for A and B.
  await expect.poll(countSent).toBe(2);
  await expect.poll(() => document.querySelector('[role=dialog] [role=alert]')?.textContent).toMatch(/: .*refused/);
  await click('[role=dialog] .ant-btn-primary, [role=alertdialog] .ant-btn-primary');
  await expect.poll(() => [A, B].map((sn) => getLinkedInterfaces(sn).length)).toEqual([0, 0]);
  // Two requests from the first try and one to B from the second. Asking A again would make it
  // four.
  expect(countSent()).toBe(3);
});

test('what is ticked while others are being shared stays ticked', async () => {
  const { service, click } = await openSharing();
  const { setSelectedLinkSource } = useLinkGroupStore.getState();
  await click('[data-command=batch-local]');
  setSelectedLinkSource({ [A]: [2] });
  // Holds the answer back, so the newer ticks are set while the request is still under way.
  service.faults.add({ kind: 'delay', endpoint: 'PUT interface/link-share', delayMs: 300, times: 1 });
  await click('[data-command=share]');
  const newer = { [A]: [3] };
  setSelectedLinkSource(newer);
  // B already has one input from A, and the newly shared input 2 makes it two.
  await expect.poll(() => getLinkedInterfaces(B).length).toBe(2);
  // Waits longer than the 300 ms delay, so the answer has had time to end the batch before the
  // ticks are checked.
  await pause(500);
  // Checks for the very same object, not just equal ids, since the component also compares by
  // identity when it ends a batch.
  expect(useLinkGroupStore.getState().selectedLinkSource).toBe(newer);
});

test('the question tells on which screens the audience loses which shared input', async () => {
  const { device, other, click } = await openSharing();
  const shown = () => document.querySelector('[role=dialog] .ant-alert-error')?.textContent;
  await click('[data-command=batch-shared]');
  useLinkGroupStore.getState().setSelectedLinkSource({ [A]: [1] });
  await click('[data-command=withdraw]');
  await expect.poll(() => document.querySelector('[role=dialog]')).not.toBeNull();
  // No layer shows the shared input yet, so the question is open without a warning. This makes
  // sure that the later text comes from the new layer.
  expect(shown()).toBeUndefined();

  // The default throws if the list is empty, so a missing screen fails here and the names below
  // are known to be defined.
  const [{ screenId, general } = expect.unreachable()] = device(B).screenList;
  const [copy = expect.unreachable()] = getLinkedInterfaces(B);
  // The layer on B uses its copy of A's input and is created while the question is open. The
  // warning must therefore appear without asking again.
  other('PUT layers/create', {
    sn: B,
    body: [
      {
        layerIdObj: { type: LayerTypeBit.normal, sceneType: RegionFlag.PGM, attachScreenId: screenId },
        source: { general: { sourceId: copy.interfaceId, sourceType: LayerSourceType.input } },
        window: { x: 0, y: 0, width: 640, height: 360 },
      },
    ],
  });
  await expect.poll(shown).toContain(`Camera 1 (${general.name})`);
});

test('a source whose signal is not good says so in place of its size', async () => {
  await openSharing();
  const read = (name: string) => document.querySelector(`.local [data-source="${name}"] .facts`)?.textContent;
  // The size is written with non-breaking spaces, and ordinary ones would not match.
  await expect.poll(() => read('Camera 2')).toContain('1920\u00a0×\u00a01080');
  expect(read('Wireless camera')).toContain('Unstable');
  expect(read('Guest laptop')).toContain('Over capacity');
});

test('what is ticked and asked about linked devices ends with the project of one of them', async () => {
  const { service, click } = await openSharing();
  const isAsking = () => document.querySelector('[role=dialog]') !== null;
  // Only A reports the new state, although the ticks and questions concern the pair.
  const replaceProject = (status: DeviceBusinessState) => service.cause(A, 'condition', { status });
  await click('[data-command=batch-shared]');
  useLinkGroupStore.getState().setSelectedLinkSource({ [A]: [1] });
  await click('[data-command=withdraw]');
  await expect.poll(isAsking).toBe(true);
  replaceProject(DeviceBusinessState.isApplyRestore);
  await expect.poll(isAsking).toBe(false);
  // Closing the question is not enough: the ids ticked for the old project must be gone too.
  expect(useLinkGroupStore.getState().selectedLinkSource).toEqual({});

  // This question is held by the mapping panel and not by the content itself, so it is checked
  // separately.
  await click('[data-command=disconnect]');
  await expect.poll(isAsking).toBe(true);
  replaceProject(DeviceBusinessState.businessFree);
  await expect.poll(isAsking).toBe(false);
});
