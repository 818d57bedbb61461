/*
 * Runs virtual devices through a model: a device joins, requests are sent to it, and its state or
 * the replies are checked. The tests call startWith for a model of their own, so none depends on
 * what another has changed. Joining and leaving go through service.happen, which supplies the step
 * that both need, while the other changes arrive as requests.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { parseDeviceConfigFiles } from '../../../web/veskos/device/utils/xml/parseListing';
import { SubcardType } from '../../../web/veskos/foundation/enums/cards';
import { BoardModelId, ModelId } from '../../../web/veskos/foundation/enums/device';
import { EchoStatus } from '../../../web/veskos/foundation/enums/screen';
import { RestoreRetainMode } from '../../../web/veskos/foundation/enums/tasks';
import { readEcho } from './echo';
import { ERASE_MS } from './factoryReset';
import { RESTART_MS } from './power';
import { join, leave } from './virtualDevices';

const SN = 'VD1';

function startWith(modelId: ModelId) {
  const model = startModel();
  // The last request of the first test names no serial number and carries this port in its
  // headers, so the two numbers must stay equal.
  const identity = {
    modelId,
    sn: SN,
    ip: '127.1.0.1',
    port: 30000,
    deviceName: 'V',
    projectInfo: { identify: 'PRJ1' },
  };
  model.service.happen((step) => join(step, identity));
  return { ...model, identity };
}

test.for([ModelId.Fyrn3, ModelId.Yorv2, ModelId.Fyrn2])('model %s is a full device without previews', (modelId) => {
  const { device, send } = startWith(modelId);
  const listing = send('GET node/config-file', { sn: SN, query: { nodeId: 1, para: 1 } }).data;
  // A listing that cannot be parsed counts as zero files and fails here, instead of throwing on a
  // missing object.
  expect(Object.keys(parseDeviceConfigFiles(listing) ?? {}).length).toBeGreaterThan(5);
  expect(device(SN).interfaceList.length).toBeGreaterThan(5);
  expect(readEcho(device(SN))).toEqual({ status: EchoStatus.idle, list: [] });
  // A virtual device is called at the address of this computer.
  const headers = { ip: '127.0.0.1', port: '30000' };
  expect(send('GET node/list-detail', { headers, query: { nodeId: 1 } }).data).toMatchObject({ sn: SN });
});

test('its cards can be exchanged', () => {
  const { device, send } = startWith(ModelId.Fyrn3);
  const subcards = [{ slotId: 0, modelId: BoardModelId._30985, cardType: SubcardType.Input }];
  expect(send('PUT virtual/subcards', { sn: SN, body: { nodeId: 1, subcards } }).code).toBe(0);
  // The new card takes the place of the seeded ones, while the entry with the device's own model
  // id stays at the end.
  expect(device(SN).subcardList.map(({ modelId }) => modelId)).toEqual([BoardModelId._30985, ModelId.Fyrn3]);
});

test('while it is off, the project of its screens can be changed, and a factory reset leaves it in its project', () => {
  const { service, device, send, advance, identity } = startWith(ModelId.Fyrn3);
  const body = { name: 'Both', snList: ['SIM30006A', SN] };
  expect(send('POST vexhub/screen/normal-create', { body }).code).toBe(0);
  // This removes the device from the state although a screen still names it, so the project change
  // below has to cope with a serial number that no device has.
  service.happen((step) => leave(step, step.getDevice(SN)));
  const project = { identify: 'PRJ1', name: 'Renamed', snList: ['SIM30006A', 'SIM30006B'] };
  expect(send('PUT vexhub/project', { body: project }).code).toBe(0);

  // No kept show is passed, so the device is seeded from its identity again. It gets its project
  // back because PRJ1 still exists under that identifier.
  service.happen((step) => join(step, identity));
  send('POST node/factory-reset', { sn: SN, body: { nodeId: 1, mode: RestoreRetainMode.SAVE_DATA } });
  // The reset takes simulated time. The device has to be erased and then restarted before it can
  // be online again.
  advance(ERASE_MS + RESTART_MS);
  expect(device(SN).baseInfo).toMatchObject({ online: 1, projectInfo: { identify: 'PRJ1' } });
});
