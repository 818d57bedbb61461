import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { select, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { toastStore } from '../../../kit/toast/toast';
import { findLayerNumber, nameSetting } from '../../layers/attributes/layerNames';
import { useEditorStore } from '../../layers/layerEditorStore';
import { LayerNameFields } from './LayerNameFields';
import { useLayerFeatureSupport } from './layerAttrTabs';

afterEach(cleanup);

const Fields = () => <LayerNameFields offer={useLayerFeatureSupport()} />;

test.each([
  ['saved', true],
  ['refused', false],
])('a name that is typed while the one before is being %s stays in the field, unmarked', async (_, isTaken) => {
  await startLiveLayers();
  select('Keynote');
  let answer = (_: boolean) => {};
  vi.spyOn(nameSetting, 'set').mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  const { container } = render(<Fields />);
  const field = () => [...container.querySelectorAll('input')].at(-1) ?? expect.unreachable();
  expect(field().value).toBe(useEditorStore.getState().selectedLayerData[0]?.general.name);

  fireEvent.focus(field());
  fireEvent.change(field(), { target: { value: 'Speech' } });
  fireEvent.blur(field());
  expect(nameSetting.set).toHaveBeenCalledOnce();
  fireEvent.focus(field());
  fireEvent.change(field(), { target: { value: 'Speeches' } });
  await act(async () => answer(isTaken));
  expect(field().value).toBe('Speeches');
  expect(container.querySelector('.flaw')).toBeNull();
});

test('a name that is being typed when its layer goes is told', async () => {
  await startLiveLayers();
  select('Keynote');
  const { container } = render(<Fields />);
  const field = [...container.querySelectorAll('input')].at(-1) ?? expect.unreachable();
  fireEvent.focus(field);
  fireEvent.change(field, { target: { value: 'Speech' } });
  act(() => useEditorStore.setState({ selectedLayerData: [], selectedLayerIdData: [] }));
  expect(toastStore.getState().newest?.text).toContain('Speech');
});

test.each<[string, number, () => string]>([
  ['a number that another layer has', 0, () => String(findLayerNumber(shown('Presenter')))],
  ['an empty name', -1, () => ''],
])('Escape gives up %s', async (_, at, findText) => {
  await startLiveLayers();
  select('Keynote');
  const { container } = render(<Fields />);
  const field = [...container.querySelectorAll('input')].at(at) ?? expect.unreachable();
  const { value } = field;
  act(() => field.focus());
  fireEvent.change(field, { target: { value: findText() } });
  fireEvent.keyDown(field, { key: 'Enter' });
  fireEvent.keyUp(field, { key: 'Enter' });
  expect(container.querySelector('.flaw')).not.toBeNull();
  await expect.poll(() => document.activeElement).toBe(field);
  fireEvent.keyDown(field, { key: 'Escape' });
  expect([field.value, container.querySelector('.flaw')]).toEqual([value, null]);
});

test('the field follows its layer again after a rename', async () => {
  const { send } = await startLiveLayers();
  select('Keynote');
  const { sn, layerId } = shown('Keynote');
  const { container } = render(<Fields />);
  const field = () => [...container.querySelectorAll('input')].at(-1) ?? expect.unreachable();
  fireEvent.focus(field());
  fireEvent.change(field(), { target: { value: 'Speech' } });
  await act(async () => fireEvent.blur(field()));
  await expect.poll(() => shown('Speech').layerId).toBe(layerId);
  await act(async () => send(sn, 'PUT layers/general', [{ layerId, general: { name: 'Panel talk' } }]));
  await expect.poll(() => field().value).toBe('Panel talk');
});

test('a layer that was selected without the service can be named once that is back', async () => {
  const { wsWorker } = await startLiveLayers();
  act(() => wsWorker.emit('CONNECTION_CHANGE', false));
  select('Keynote');
  const fields = [...render(<Fields />).container.querySelectorAll('input')];
  const listBarred = () => fields.map(({ disabled }) => disabled);
  expect(listBarred()).toEqual([true, true]);
  await act(async () => wsWorker.emit('CONNECTION_CHANGE', true));
  await expect.poll(listBarred).toEqual([false, false]);
});
