import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, within } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { startLiveLayers } from '../../../../tests/support/liveLayers';
import { A } from '../../../../tests/support/showBench';
import type { Failure } from '../../api/client/serviceReply';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { assessMergedSource, saveMergedSource } from '../../inputs/mergedSources/mergedSourceController';
import { useEditorStore } from '../../layers/layerEditorStore';
import { MergedSourceEditor } from './MergedSourceEditor';

const MERGED_ID = 999;
const LAYOUT = vi.hoisted(() => ({
  PitId: 1,
  Row: 1,
  Column: 2,
  MaxPixel: 8_847_360,
  MaxWidth: 8192,
  MaxHeight: 4320,
  Rectangle: [{ X: 0, Y: 0, Width: 1920, Height: 1080, MinWidth: 640, MinHeight: 480 }],
}));
vi.mock('../../inputs/live/SourcePicture', () => ({ SourcePicture: () => null }));
vi.mock('./MergedSourceContent', () => ({ MergedSourceContent: () => null }));
vi.mock('./InterfaceSourceList', () => ({ InterfaceSourceList: () => null }));
vi.mock('../../inputs/mergedSources/mergedSourceController', () => ({
  assessMergedSource: vi.fn(async () => 'fits'),
  saveMergedSource: vi.fn(),
}));
vi.mock('../../inputs/mergedSources/mergedCells', async (original) => ({
  ...(await original<object>()),
  listMergedLayouts: () => [LAYOUT],
}));

afterEach(cleanup);

/** Has the device report these merged sources in place of its own. */
const replaceMerged = (merged: readonly InterfaceRecord[]) =>
  act(async () =>
    deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (old) => [
      ...old.filter(({ type }) => type !== InterfaceType.MosaicSource),
      ...merged,
    ]),
  );

/** Opens the editor with a merged source, gives that another name, and saves it. */
async function saveAnotherName() {
  const { service } = await startLiveLayers();
  setPageLanguage(LocaleId.enUS);
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  );
  onTestFinished(() => void vi.unstubAllGlobals());
  deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (old) => {
    const [first = expect.unreachable(), second = expect.unreachable()] = old;
    const pos = { x: 0, y: 0, width: 1920, height: 1080 };
    const merged = {
      ...first,
      interfaceId: MERGED_ID,
      type: InterfaceType.MosaicSource,
      general: { ...first.general, name: 'Panorama' },
      interfaceIdObj: { ...first.interfaceIdObj, connectorId: 1 },
      mosaicSourceList: [first, second].map(({ interfaceId }, at) => ({
        id: interfaceId,
        pos: { ...pos, x: at * 1920 },
      })),
    };
    return [...old, merged];
  });
  useEditorStore.setState(({ screenListModel }) => ({ viewScreenList: screenListModel.map(({ guid }) => guid) }));
  const router = createMemoryRouter([{ path: '*', element: <MergedSourceEditor /> }]);
  const { container, ...view } = render(<RouterProvider router={router} />, {
    wrapper: PageLanguageProvider,
  });
  const getName = () => container.querySelector<HTMLInputElement>('#merged-source-name') ?? expect.unreachable();
  fireEvent.change(getName(), { target: { value: 'Panorama 2' } });
  fireEvent.click(view.getByText('Save'));
  return { ...view, getName, service };
}

test('a save that is answered late does not close the merged source that was opened since', async () => {
  let answer = (_failure: Failure | undefined) => {};
  vi.mocked(saveMergedSource).mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const { getByText, findByRole, getName } = await saveAnotherName();
  await expect.poll(() => saveMergedSource).toHaveBeenCalled();
  fireEvent.click(getByText('New mosaic source'));
  fireEvent.click(await findByRole('button', { name: 'Yes' }));
  await expect.poll(() => getName().value).toBe('');
  fireEvent.change(getName(), { target: { value: 'Stage' } });
  await act(async () => answer(undefined));
  expect(getName().value).toBe('Stage');
});

test('a new source does not take its own name when it is reported before the answer to its request', async () => {
  vi.mocked(saveMergedSource).mockClear();
  let answer = (_failure: Failure | undefined) => {};
  vi.mocked(saveMergedSource).mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const { queryByText, getName } = await saveAnotherName();
  await expect.poll(() => saveMergedSource).toHaveBeenCalled();
  // Another console has dissolved the open source, so this request makes a new one.
  act(() =>
    deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (old) =>
      old.map((one) =>
        one.interfaceId === MERGED_ID
          ? {
              ...one,
              interfaceId: MERGED_ID + 1,
              interfaceIdObj: { ...one.interfaceIdObj, connectorId: 2 },
              general: { ...one.general, name: 'Panorama 2' },
            }
          : one,
      ),
    ),
  );
  expect(queryByText(/already exists/)).toBeNull();
  fireEvent.keyDown(getName(), { key: 'Enter' });
  await act(async () => answer(undefined));
  expect(saveMergedSource).toHaveBeenCalledTimes(1);
});

test.each(['fits', 'exceeds'] as const)(
  'a merged source that a take puts on air while the device is asked is not changed unasked: %s',
  async (verdict) => {
    vi.mocked(saveMergedSource).mockClear();
    vi.mocked(assessMergedSource).mockImplementation(async () => {
      const general = { sourceId: MERGED_ID, sourceType: LayerSourceType.splice };
      deviceManager.changeDeviceSection(A, DeviceStoreKey.layerList, (old) =>
        old.map((layer) =>
          layer.layerIdObj.sceneType === RegionFlag.PGM
            ? {
                ...layer,
                enable: OnOff.on,
                source: { general: { ...layer.source.general, ...general }, primary: general },
              }
            : layer,
        ),
      );
      return verdict;
    });
    const { findByRole } = await saveAnotherName();
    expect((await findByRole('dialog')).textContent).toContain('on air');
    expect(saveMergedSource).not.toHaveBeenCalled();
  },
);

test.each(['fits', 'exceeds'] as const)(
  'a save does not overwrite what another console has saved under the same number since: %s',
  async (verdict) => {
    vi.mocked(saveMergedSource).mockClear();
    let answer = (_: typeof verdict) => {};
    vi.mocked(assessMergedSource).mockReturnValue(
      new Promise((resolve) => {
        answer = resolve;
      }),
    );
    const { findByRole } = await saveAnotherName();
    const own = readDeviceInterfaceList(A).at(-1) ?? expect.unreachable();
    const isAsked = verdict === 'exceeds';
    if (isAsked) await act(async () => answer(verdict));
    await replaceMerged([]);
    await replaceMerged([{ ...own, interfaceId: MERGED_ID + 1, general: { ...own.general, name: 'Theirs' } }]);
    if (isAsked) fireEvent.click(within(await findByRole('dialog')).getByRole('button', { name: 'OK' }));
    else await act(async () => answer(verdict));
    await expect.poll(() => saveMergedSource).toHaveBeenCalled();
    expect(vi.mocked(saveMergedSource).mock.lastCall?.[1]).toMatchObject({ name: 'Panorama 2', mosaicId: 2 });
  },
);

test('a new name that is asked about leaves the inputs that another console has chosen meanwhile', async () => {
  vi.mocked(assessMergedSource).mockResolvedValue('exceeds');
  vi.mocked(saveMergedSource).mockClear().mockResolvedValue(undefined);
  const { findByRole } = await saveAnotherName();
  const dialog = await findByRole('dialog');
  const { mosaicSourceList = [], ...own } = readDeviceInterfaceList(A).at(-1) ?? expect.unreachable();
  const [first, second] = mosaicSourceList.map(({ id }) => id);
  const swapped = mosaicSourceList.map((cell) => ({ ...cell, id: (cell.id === first ? second : first) ?? 0 }));
  await replaceMerged([{ ...own, mosaicSourceList: swapped }]);
  fireEvent.click(within(dialog).getByRole('button', { name: 'OK' }));
  await expect.poll(() => saveMergedSource).toHaveBeenCalled();
  const sources = [{ interfaceId: second }, { interfaceId: first }];
  expect(vi.mocked(saveMergedSource).mock.lastCall?.[1]).toMatchObject({ name: 'Panorama 2', sources });
});

test('the question whether to dissolve a source ends with it, and does not come up for the next one', async () => {
  vi.mocked(assessMergedSource).mockResolvedValue({ code: 1, message: '', data: undefined as never });
  const { getByText, findByRole, queryByRole } = await saveAnotherName();
  const button = getByText('Split up').closest('button') ?? expect.unreachable();
  await expect.poll(() => button.disabled).toBe(false);
  fireEvent.click(button);
  await findByRole('dialog');
  const own = readDeviceInterfaceList(A).at(-1) ?? expect.unreachable();
  await replaceMerged([]);
  vi.mocked(assessMergedSource).mockResolvedValue('fits');
  vi.mocked(saveMergedSource).mockClear().mockResolvedValue(undefined);
  fireEvent.click(getByText('Save'));
  await expect.poll(() => saveMergedSource).toHaveBeenCalled();
  await replaceMerged([own]);
  expect(queryByRole('dialog')).toBeNull();
});

test('unsaved changes end when a backup replaces the merged sources of the device, also while they are being saved', async () => {
  vi.mocked(saveMergedSource).mockClear();
  let answer = (_: 'fits') => {};
  vi.mocked(assessMergedSource).mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const { getName, service } = await saveAnotherName();
  expect(getName().value).toBe('Panorama 2');
  service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => getName().value).not.toBe('Panorama 2');
  await act(async () => answer('fits'));
  expect(saveMergedSource).not.toHaveBeenCalled();
});

test('a draft stays when a screen of another device is chosen, and ends with its own device', async () => {
  vi.mocked(assessMergedSource).mockReturnValue(new Promise(() => {}));
  const { getName, queryByText } = await saveAnotherName();
  const { screenListModel } = useEditorStore.getState();
  const others = screenListModel.filter(({ snList }) => !snList.includes(A));
  expect(others).not.toEqual([]);
  act(() => useEditorStore.setState({ viewScreenList: others.map(({ guid }) => guid) }));
  expect(getName().value).toBe('Panorama 2');
  act(() => useDeviceListStore.setState(({ deviceList }) => ({ deviceList: deviceList.filter(({ sn }) => sn !== A) })));
  expect([getName().value, queryByText('Panorama')]).toEqual(['', null]);
});
