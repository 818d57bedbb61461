/*
 * Answers the requests for maintaining a device and the console: status, self-check, versions,
 * upgrade, logs and factory reset. Most entries are thin. They either reshape the stored device
 * state into the answer or pass the step on to a function that does the work. The started
 * self-check is the one with a course of its own here: the device is put to work at once, and the
 * result follows later as a report.
 */
import type { MAINTENANCE_ENDPOINTS } from '../../../web/veskos/api/contract/nodes/maintenance';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { readConsoleReset, resetConsole } from '../desk/resetConsole';
import { workFor } from '../deviceStatus';
import type { Handlers } from '../handler';
import { keep } from '../keptSettings';
import { MAIN_SLOT } from './deviceModels';
import { resetDevice } from './factoryReset';
import { exportDeviceLogs, exportSoftwareLog } from './logExport';
import { isPresent } from './lookups';
import { checkCards, SELF_CHECK_MS } from './selfCheck';
import { readUpgradeProgress, startUpgrade } from './upgrade';

/**
 * A fixed answer of 68,719,476,736 bytes. No disk is measured, so it stays the same however much
 * is written.
 */
const FREE_DISK_BYTES = 64 * 1024 ** 3;

export const maintenanceHandlers: Handlers<typeof MAINTENANCE_ENDPOINTS> = {
  'GET node/status': ({ device: { baseInfo, powers, netPortList } }) => ({
    status: baseInfo.status,
    subStatus: baseInfo.subStatus,
    devicestateInfo: [
      {
        slotId: MAIN_SLOT,
        status: powers.map(({ index, iSignal, voltage }) => ({
          type: InterfaceType.power,
          index,
          value: iSignal,
          state: voltage,
        })),
      },
    ],
    monitorStatus: { powers },
    netports: netPortList.map(({ netportID, fiberPortId, linkState, backupState }) => ({
      netPortId: netportID,
      fiberPortId,
      linkState,
      backupState,
    })),
  }),

  'GET node/selfcheck': ({ device, query }) => checkCards(device, query.checkType),

  'POST node/selfcheck'(step) {
    // Taken out of the body now, because the later callback has only its own step to work with.
    const { checkType } = step.body;
    workFor(step, step.device, DeviceBusinessState.deviceSelfChecking, SELF_CHECK_MS);
    // Only the serial number goes into the callback. The device itself is looked up again there,
    // so the report rests on the state at that time and not on the one at the request.
    const { sn } = step.device.baseInfo;
    // The wait equals the time for which the device is put to work above, so the two durations
    // must stay the same. The cards are judged when the wait is over, with the same check that
    // `GET node/selfcheck` answers at once.
    step.later(SELF_CHECK_MS, ({ report, getDevice }) =>
      report(getDevice(sn), DeviceReportTag.selfCheckTag, checkCards(getDevice(sn), checkType)),
    );
  },

  'GET node/version-number': ({ device }) => ({ version: device.baseInfo.version }),

  'GET node/firmware/version': ({ device: { baseInfo, subcardList } }) => ({
    nodeVersion: {
      parts: subcardList.filter(isPresent).map(({ slotId, modelId, version = baseInfo.version }) => ({
        slotId,
        modelId,
        version,
        section: [{ version }],
      })),
    },
  }),

  'GET node/upgrade/progress': ({ device }) => ({ list: readUpgradeProgress(device) }),
  'POST vexhub/device/upgrade': (step) => startUpgrade(step, 'device'),
  'POST vexhub/device/upgrade-subcard/stream': (step) => startUpgrade(step, 'cards'),

  'PUT vexhub/logexport': exportDeviceLogs,
  'PUT vexhub/logexport/stream': exportDeviceLogs,
  'PUT vexhub/software-log': (step) => exportSoftwareLog(step, step.body.exportPath, step.body.productName),
  'PUT vexhub/software-log/enable': ({ state, body }) => keep('diskWatch')({ state, device: undefined, body }),
  'GET vexhub/system/disk-free-space': () => FREE_DISK_BYTES,

  'POST node/factory-reset': resetDevice,
  'POST vexhub/system/factory-reset': resetConsole,
  'GET vexhub/system/factory-reset/status': ({ state, machine }) => ({
    status: readConsoleReset(state, machine.now()),
  }),
};
