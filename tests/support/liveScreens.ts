import { expect, onTestFinished } from 'vitest';
import { toQueryString } from '../../web/veskos/api/client/toQueryString';
import type { Body, Data, EndpointName, Query } from '../../web/veskos/api/contract/index';
import { useLedScreenStore } from '../../web/veskos/api/stores/ledScreenStore';
import { startDeviceReports } from '../../web/veskos/device/reports/startDeviceReports';
import { useEditorStore } from '../../web/veskos/layers/layerEditorStore';
import { startScreens } from '../../web/veskos/screens/startScreens';
import { useScreenStore } from '../../web/veskos/screens/stores/screenStore';
import { startLivePage } from './livePage';

export const findScreen = (guid: string) => useScreenStore.getState().allScreen.find((screen) => screen.guid === guid);

export const findRow = (guid: string) => useScreenStore.getState().screenList.find(({ id }) => id === guid);

/** The live page with its screens loaded, and a second console beside it. */
export async function startLiveScreens(options: Parameters<typeof startLivePage>[0] = {}) {
  const stops = [startDeviceReports(), startScreens()];
  onTestFinished(() => {
    for (const stop of stops) stop();
    useScreenStore.setState(useScreenStore.getInitialState());
    useEditorStore.setState(useEditorStore.getInitialState());
  });
  const page = await startLivePage(options);
  if (options.waits !== false) await expect.poll(() => useLedScreenStore.getState().ledScreenList).toHaveLength(1);

  /** A request of the other console. It must be taken. */
  function other<Name extends EndpointName>(
    name: Name,
    { sn, body, query, guid }: { sn?: string; body?: Body<Name>; query?: Query<Name>; guid?: string } = {},
  ) {
    const device = sn ? page.service.state.devices[sn]?.baseInfo : undefined;
    const reply = page.service.carryOut({
      name,
      body,
      query: new URLSearchParams(toQueryString(query)),
      headers: { source: 'other', ...(guid && { guid }), ...(device && { ip: device.ip, port: String(device.port) }) },
    });
    expect(reply, name).toMatchObject({ code: 0 });
    return JSON.parse(JSON.stringify((reply as { data: unknown }).data ?? null)) as Data<Name>;
  }

  return { ...page, other };
}
