import { expect, it, vi } from 'vitest';
import { composeLayerId } from '../../../../simulator/model/layers/layerIds';
import { connectPage } from '../../../../tests/support/connectedPage';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerAspectRatio, LayerScaleMode } from '../../foundation/enums/layer';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { openReply } from '../changes/openReply';
import { deviceHeaders } from '../client/deviceHeaders';
import {
  deleteLayers,
  putLayersAspectRatio,
  putLayersCutFillSwitch,
  putLayersRelative,
  putLayersScaleMode,
  putLayersWindow,
} from './layers';

const sn = 'SIM30006B';
const layerId = composeLayerId(1, RegionFlag.PVW, 0);
const window = { x: 2000, y: 0, width: 640, height: 360 };

it('reaches the named device with the number in every argument order', async () => {
  const { service, target } = await connectPage();
  const carryOut = vi.spyOn(service, 'carryOut');
  const modes = [{ layerId, mode: LayerScaleMode.fullScreen }];
  await putLayersScaleMode(modes, target(sn));
  await putLayersScaleMode(modes, 4, target(sn));
  await putLayersScaleMode(modes, null, target(sn));
  await putLayersAspectRatio(
    [{ layerId, aspectRatio: LayerAspectRatio.Custom, locked: 1 }],
    deviceHeaders(target(sn)),
    5,
  );
  const next = expect.stringMatching(/^[1-9]/);
  expect(carryOut.mock.calls.map(([{ headers }]) => [headers.ip, headers.seq])).toEqual(
    [next, '4', next, '5'].map((seq) => [target(sn).ip, seq]),
  );
});

it('makes the reports of earlier moves stale, and never lowers the counter', async () => {
  const { target } = await connectPage();
  const seq = tagSequence.current(DeviceReportTag.layerWindowTag) + 10;
  await putLayersWindow([{ layerId, sn, window }], seq, target(sn));
  await putLayersWindow([{ layerId, sn, window }], undefined, target(sn));
  expect(tagSequence.isStale(DeviceReportTag.layerWindowTag, seq - 1)).toBe(true);
});

it('gives the uuid of a cut position back, also when it was cancelled', async () => {
  await connectPage();
  await putLayersCutFillSwitch([{ layerId, cutFill: { enable: 1 } }]);
  const body = [{ layerId, relative: { x: 0, y: 0, width: 50, height: 50 } }];
  const controller = new AbortController();
  expect(await putLayersRelative(body, 1, 'first', controller)).toMatchObject({ code: 0, uuid: 'first' });
  controller.abort();
  expect(await putLayersRelative(body, 2, 'second', controller)).toMatchObject({
    code: ReplyCode.cancelled,
    uuid: 'second',
  });
});

it('deletes nothing on the current device when the named one is unknown', async () => {
  const { service } = await connectPage();
  const before = service.state;
  expect(openReply(await deleteLayers([{ layerId }], 'GONE')).code).toBe(ReplyCode.failure);
  expect(service.state).toBe(before);
});
