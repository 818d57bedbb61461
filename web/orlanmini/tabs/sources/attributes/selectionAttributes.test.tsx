// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toDeviceRecord } from '../../../../../simulator/model/state';
import { startModel } from '../../../../../tests/support/modelBench';
import { configureKit } from '../../../../kit/config/kitSettings';
import type { Body, EndpointName } from '../../../../veskos/api/contract/index';
import { createDescriptionReader } from '../../../../veskos/device/utils/xml/readers';
import { shareListing } from '../../../../veskos/device/utils/xml/sharedMaps';
import { LayerTypeBit, RegionFlag } from '../../../../veskos/foundation/enums/deviceData';
import { LayerSourceType } from '../../../../veskos/foundation/enums/source';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { RequestOptions } from '../../../client/request';
import { PAGE_MESSAGES_EN_US } from '../../../messages/dictionaries';
import { FadersRegion } from '../faders/FadersRegion';
import { takeInReport } from '../switcher/switcherReports';
import { changeSection, useSwitcherStore } from '../switcher/switcherStore';
import { AttributesRegion } from './AttributesRegion';

const SN = 'SIM30006A';

const carry = vi.hoisted(() => ({ out: (_name: string, _options: object): unknown => undefined }));
vi.mock('../../../client/request', () => ({
  request: async (name: string, options: object) => carry.out(name, options),
}));

beforeEach(() => {
  vi.useFakeTimers();
  configureKit({ messages: PAGE_MESSAGES_EN_US });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/** The panels and faders for two layers in the preview of a screen that lies on one switcher. */
function openRegions() {
  const { send, device } = startModel();
  const wing = device(SN).screenList.find(({ general }) => general.name === 'Left wing') ?? expect.unreachable();
  const layerIdObj = { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId: wing.screenId };
  const source = { general: { sourceId: 1, sourceType: LayerSourceType.input } };
  const { x, y } = wing.mosaic.window;
  send('PUT layers/create', {
    sn: SN,
    body: [0, 500].map((from) => ({ layerIdObj, source, window: { x: x + from, y, width: 400, height: 200 } })),
  });
  const isNew = ({ layerIdObj: { type, sceneType, screenGuid } }: LayerRecord) =>
    type === LayerTypeBit.normal && sceneType === RegionFlag.PVW && screenGuid === wing.guid;
  const ids = device(SN)
    .layerList.filter(isNew)
    .map(({ layerId }) => layerId);

  const sent: string[] = [];
  function ask<Name extends EndpointName>(name: Name, body?: Body<Name>) {
    const { reports, ...reply } = send(name, { sn: SN, body });
    for (const report of reports) {
      takeInReport(
        { tag: report.tag, protocolHeader: { sn: SN }, protocolData: report.body },
        {
          read: (name) => useSwitcherStore.getState()[name],
          change: changeSection,
          changeDevice() {},
          reread() {},
          noteExchange() {},
        },
      );
    }
    return reply;
  }
  const refusals = new Set<string>();
  carry.out = (name, { body }: RequestOptions<EndpointName>) => {
    if (!name.includes('assess')) sent.push(name);
    return refusals.has(name) ? { code: 4711, message: 'no', data: '' } : ask(name as EndpointName, body as never);
  };

  const { nodeId } = device(SN).baseInfo;
  const listing = shareListing(String(send('GET node/config-file', { sn: SN, query: { nodeId, para: 1 } }).data));
  useSwitcherStore.setState({
    ...{ device: toDeviceRecord(device(SN)) as DeviceRecord, description: createDescriptionReader(SN, listing?.data) },
    ...{ screens: device(SN).screenList, layers: device(SN).layerList, interfaces: device(SN).interfaceList },
    ...{ screenGuid: wing.guid, selectedLayerIds: ids },
  });
  render(
    <>
      <AttributesRegion obstacle={undefined} isBig={false} />
      <FadersRegion obstacle={undefined} isBig={false} />
    </>,
  );
  const find = (at: number) => device(SN).layerList.find(({ layerId }) => layerId === ids[at]) ?? expect.unreachable();
  return {
    ...{ sent, refusals, ask, ids, x },
    borders: () => [0, 1].map((at) => find(at).border),
    windows: () => [0, 1].map((at) => find(at).window),
  };
}

const rest = (ms = 1000) => act(() => vi.advanceTimersByTimeAsync(ms));

async function type(field: HTMLElement | undefined, value: number): Promise<void> {
  act(() => field?.focus());
  fireEvent.change(field as HTMLElement, { target: { value: String(value) } });
  await act(async () => field?.blur());
}

const getField = (name: string, at = 0) => screen.getAllByRole('spinbutton', { name })[at];
const getSwitch = () => screen.getByRole('switch', { name: 'Border' });

test('only what the operator changes is sent, and each layer keeps the rest of its border', async () => {
  const { sent, refusals, ask, ids, borders } = openRegions();
  await rest();
  ask('PUT layers/border', [{ layerId: ids[1] ?? 0, border: { size: { vWidth: 30 } } }]);
  await rest();
  expect(sent).toEqual([]);

  fireEvent.click(getSwitch());
  await rest();
  await type(getField('Width', 1), 12);
  await rest();
  expect(borders()).toMatchObject([
    { enable: 1, size: { hWidth: 12, vWidth: 4 } },
    { enable: 1, size: { hWidth: 12, vWidth: 30 } },
  ]);

  refusals.add('PUT layers/border');
  fireEvent.click(getSwitch());
  await rest();
  expect([borders().map(({ enable }) => enable), getSwitch().getAttribute('aria-checked')]).toEqual([[1, 1], 'true']);
});

test('what is typed before a take reaches no layer that has the id after it', async () => {
  const { sent, windows } = openRegions();
  await type(getField('Width'), 600);
  await rest();
  expect(windows()).toMatchObject([{ width: 600 }, { width: 600 }]);

  sent.length = 0;
  const guid = useSwitcherStore.getState().screenGuid ?? '';
  const field = getField('Width');
  act(() => field?.focus());
  fireEvent.change(field as HTMLElement, { target: { value: '700' } });
  act(() => {
    useSwitcherStore.setState({ exchanges: { [guid]: 1 }, selectedLayerIds: [] });
    field?.blur();
  });
  await rest();
  expect([sent, windows()]).toMatchObject([[], [{ width: 600 }, { width: 600 }]]);
});

test('a fader moves the layers once it has come to where they are', async () => {
  const { sent, windows, x } = openRegions();
  const [ofX] = screen.getAllByRole('slider', { name: /^Fader 1/ });
  await type(getField('X'), 100);
  await rest();
  sent.length = 0;
  fireEvent.keyDown(ofX as HTMLElement, { key: 'ArrowUp' });
  await rest();
  expect(sent).toEqual([]);
  for (let count = 0; count < 5; count++) fireEvent.keyDown(ofX as HTMLElement, { key: 'PageUp' });
  await rest();
  // Both keep their distance, and 51 of 100 parts of the way are to the left of them.
  const [first, second] = windows();
  const way = 1920 - 900;
  expect([(first?.x ?? 0) - x, (second?.x ?? 0) - (first?.x ?? 0)]).toEqual([Math.round(way * 0.51), 500]);
});
