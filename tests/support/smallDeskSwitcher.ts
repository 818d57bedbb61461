// A switcher as the small desk's window knows it, for tests of its tab "Sources and layers".
import { expect } from 'vitest';
import { toDeviceRecord } from '../../simulator/model/state';
import type { RequestOptions } from '../../web/orlanmini/client/request';
import { takeInReport } from '../../web/orlanmini/tabs/sources/switcher/switcherReports';
import {
  changeSection,
  clearSwitcher,
  useSwitcherStore,
} from '../../web/orlanmini/tabs/sources/switcher/switcherStore';
import type { Body, EndpointName, Query } from '../../web/veskos/api/contract/index';
import { DeviceXmlConsumeReader } from '../../web/veskos/device/utils/xml/readers';
import { shareListing } from '../../web/veskos/device/utils/xml/sharedMaps';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import type { DeviceRecord } from '../../web/veskos/foundation/types/device';
import type { LayerRecord } from '../../web/veskos/foundation/types/layer';
import { startModel } from './modelBench';

const SN = 'SIM30006A';

/** Opens "Left wing", a screen that lies on this switcher alone, with two layers in its preview. Both are selected. */
export function openSmallDeskSwitcher() {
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
  const refusals = new Set<string>();
  /** Sends a request as another page does. Its reports arrive at once. */
  function ask<Name extends EndpointName>(name: Name, body?: Body<Name>, query?: Query<Name>) {
    const { reports, ...reply } = send(name, { sn: SN, body, query });
    for (const report of reports) {
      takeInReport(
        { tag: report.tag, protocolHeader: { sn: SN }, protocolData: report.body },
        {
          read: (name) => useSwitcherStore.getState()[name],
          change: changeSection,
          changeDevice() {},
          reread() {},
          noteExchange() {},
          noteDeletion() {},
        },
      );
    }
    return reply;
  }

  const { nodeId } = device(SN).baseInfo;
  const listing = shareListing(String(send('GET node/config-file', { sn: SN, query: { nodeId, para: 1 } }).data));
  clearSwitcher();
  useSwitcherStore.setState({
    device: toDeviceRecord(device(SN)) as DeviceRecord,
    description: new DeviceXmlConsumeReader(listing?.data),
    screens: device(SN).screenList,
    layers: device(SN).layerList,
    interfaces: device(SN).interfaceList,
    pictures: send('GET picture/list-detail', { sn: SN }).data.list,
    screenGuid: wing.guid,
    selectedLayerIds: ids,
  });
  return {
    sent,
    refusals,
    ask,
    ids,
    wing,
    find: (at: number) => device(SN).layerList.find(({ layerId }) => layerId === ids[at]) ?? expect.unreachable(),
    /** Carries out the page's own requests. */
    carryOut(name: string, { body, query }: RequestOptions<EndpointName>) {
      if (!name.includes('assess') && !name.startsWith('GET')) sent.push(name);
      return refusals.has(name)
        ? { code: 4711, message: 'no', data: '' }
        : ask(name as EndpointName, body as never, query as never);
    },
  };
}
