import { isObject } from '../../../common/isRecord';
import { type AnsweredCommand, answeredCommands } from '../../api/client/answeredCommands';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { REPORT_GRACE_MS } from '../../foundation/config/requestConstants';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { stopAll } from '../../foundation/utils/stopAll';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isOwnReport } from '../reports/reportBus';

/** The commands that are reported. Those that only ask or judge are missing. */
const REPORTED = /^\w+ (vexhub\/)?(layers|screen|preset)\/(?!.*(resource|assess|access))/;

/**
 * Waits for the reports of this console's own commands, and calls `onMissing` for each device that sends none. Returns
 * a function that stops this.
 */
export function awaitReports(onMissing: (sn: string) => void): () => void {
  /** When the last report came for each device and request. A report may overtake the answer. */
  const heardAtMs = new Map<string, number>();
  const timers = new Map<string, ReturnType<typeof setTimeout>>();

  function expectReport(sn: string, seq: number): void {
    const key = `${sn} ${seq}`;
    if (performance.now() - (heardAtMs.get(key) ?? -Infinity) < REPORT_GRACE_MS || timers.has(key)) return;
    const giveUp = () => {
      timers.delete(key);
      onMissing(sn);
    };
    timers.set(key, setTimeout(giveUp, REPORT_GRACE_MS));
  }

  return stopAll(
    answeredCommands.on('answered', (command) => {
      if (REPORTED.test(command.name)) for (const sn of findAddressedDevices(command)) expectReport(sn, command.seq);
    }),
    deviceReportBus.on(DEVICE_REPORT_CHANNEL, ({ protocolHeader: header }) => {
      if (!header?.sn || !isOwnReport(header)) return;
      for (const old of heardAtMs.keys()) {
        if (performance.now() - (heardAtMs.get(old) ?? 0) > REPORT_GRACE_MS) heardAtMs.delete(old);
      }
      // The page does not know the numbers of what desk keys send. Any own report may answer such a command.
      for (const key of [`${header.sn} ${header.seq ?? 0}`, `${header.sn} 0`]) {
        heardAtMs.set(key, performance.now());
        clearTimeout(timers.get(key));
        timers.delete(key);
      }
    }),
    () => {
      for (const timer of timers.values()) clearTimeout(timer);
    },
  );
}

/** Finds the device of the request's address, or those that its body names by their serial number or by a screen. */
function findAddressedDevices({ ip, port, body }: AnsweredCommand): string[] {
  const { deviceList } = useDeviceListStore.getState();
  const addressed = ip ? deviceList.find((device) => device.ip === ip && device.port === Number(port)) : undefined;
  if (addressed) return [addressed.sn];
  const named = new Set(listTexts(body));
  return deviceList.flatMap(({ sn }) =>
    named.has(sn) || readDeviceScreenList(sn).some(({ guid }) => named.has(guid)) ? sn : [],
  );
}

const listTexts = (value: unknown): string[] =>
  typeof value === 'string' ? [value] : isObject(value) ? Object.values(value).flatMap(listTexts) : [];
