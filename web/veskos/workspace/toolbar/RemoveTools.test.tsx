// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LocaleId } from '../../foundation/messages/localeId';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import type { ToolObstacles } from '../../layers/placement/toolbarState';
import { ScreenRow } from '../screenList/ScreenRow';
import { RemoveTools } from './RemoveTools';

afterEach(cleanup);

test.each([
  [1, 'Do you want to delete this layer?'],
  [3, 'Do you want to delete the 3 selected layers?'],
])('the question before %i layers are deleted on air says how many go', async (count, question) => {
  await setPageLanguage(LocaleId.enUS);
  const layers = Array.from({ length: count }, (_, layerId) => ({
    layerId,
    layerIdObj: { sceneType: RegionFlag.PGM },
  })) as EditorLayer[];
  act(() => useEditorStore.setState({ selectedLayerData: layers }));
  render(<RemoveTools obstacles={{} as ToolObstacles} />, { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByRole('button', { name: 'Delete' }));
  expect(await screen.findByText(question)).toBeDefined();
});

test('the question stays when a colleague deletes one of the layers, and ends when the desk selects another', async () => {
  await setPageLanguage(LocaleId.enUS);
  const select = (...ids: number[]) =>
    act(() =>
      useEditorStore.setState({
        selectedLayerData: ids.map((layerId) => ({
          layerId,
          layerIdObj: { sceneType: RegionFlag.PGM },
        })) as EditorLayer[],
      }),
    );
  select(1, 2, 3);
  render(<RemoveTools obstacles={{} as ToolObstacles} />, { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByRole('button', { name: 'Delete' }));
  select(1, 3);
  screen.getByText('Do you want to delete the 2 selected layers?');
  select(4);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('the Delete key deletes layers, but not from a screen in the list', async () => {
  const layer = { layerId: 1, layerIdObj: { sceneType: RegionFlag.PGM } } as EditorLayer;
  act(() => useEditorStore.setState({ selectedLayerData: [layer] }));
  const hall = {
    guid: 'hall',
    name: 'Hall',
    mosaic: { window: { width: 16, height: 9 } },
    snList: [],
    deviceList: [],
    physicalSize: {},
  } as unknown as ScreenRecord;
  render(
    <>
      <ScreenRow screen={hall} chosen={[]} />
      <RemoveTools obstacles={{} as ToolObstacles} />
    </>,
    { wrapper: PageLanguageProvider },
  );
  const press = (element: Element) => fireEvent.keyDown(element, { key: 'Delete' });
  press(screen.getByRole('button', { name: /^Hall/ }));
  expect(screen.queryByRole('dialog')).toBeNull();
  press(document.body);
  expect(await screen.findByRole('dialog')).toBeDefined();
});
