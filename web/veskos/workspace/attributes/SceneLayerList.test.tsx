import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { A, B, startLiveLayers } from '../../../../tests/support/liveLayers';
import { deviceManager } from '../../device/core/DeviceManager';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { SceneLayerList } from './SceneLayerList';

afterEach(cleanup);

test('a screen whose layers could not be read is not said to have none', async () => {
  await startLiveLayers();
  await setPageLanguage(LocaleId.enUS);
  for (const sn of [A, B]) deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.layerList, []);
  await expect.poll(() => useEditorStore.getState().layerList.filter(({ sn }) => sn === A || sn === B)).toEqual([]);
  const { container } = render(<SceneLayerList />, { wrapper: PageLanguageProvider });
  const readNotes = () => [...container.querySelectorAll('p')].map(({ textContent }) => textContent);
  expect(readNotes()).toEqual([expect.stringContaining('No layers here yet')]);
  act(() =>
    deviceManager.changeDeviceSection(A, DeviceStoreKey.dataLoadList, (list) =>
      list.filter((key) => key !== DeviceStoreKey.layerList),
    ),
  );
  expect(readNotes()).toEqual([expect.not.stringContaining('No layers')]);
});
