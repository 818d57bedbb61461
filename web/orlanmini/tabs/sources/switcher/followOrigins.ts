import { newestOnly } from '../../../../common/newestOnly';
import { rateLimit } from '../../../../common/rateLimit';
import { isLinked } from '../../../../veskos/device/connectors/inputGroups';
import { Retry } from '../../../../veskos/device/core/Retry';
import { hasMoved } from '../../../../veskos/device/echo/echoUrl';
import { DeviceOnlineState } from '../../../../veskos/foundation/enums/device';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { InterfaceRecord } from '../../../../veskos/foundation/types/interface';
import type { PageReport } from '../../../../veskos/foundation/types/pageReport';
import { onEveryReport } from '../../../link/serviceLink';
import { useMiniPageStore } from '../../../stores/miniPageStore';
import { endStreams, playStreams } from './playStreams';
import { readDevices, SECTION_READERS } from './readSections';
import { takeInReport } from './switcherReports';
import { type OriginDevice, useSwitcherStore } from './switcherStore';

const REREAD_EVERY_MS = 500;

/** Lists the devices that share inputs with the switcher, each by the end of its MAC address. */
const listOrigins = (interfaces: readonly InterfaceRecord[]): string[] => [
  ...new Set(
    interfaces.flatMap((input) => (isLinked(input) && input.linkInfo.sourceInfo?.identify.toLowerCase()) || []),
  ),
];

/** Whether an input that is linked to this address is plugged into the device. A link may lack the address. */
export const isOrigin = ({ mac }: Pick<DeviceRecord, 'mac'>, identify: string): boolean =>
  identify !== '' && mac.toLowerCase().endsWith(identify.toLowerCase());

/** Reads the devices whose inputs the switcher shows, and follows them. Gives the function that ends it. */
export function followOrigins(): () => void {
  const { getState, setState, subscribe } = useSwitcherStore;
  const retry = new Retry();
  let wanted = '';
  const readings = newestOnly();
  /** The reports since the newest reading began, while that is under way. Its answers may be older than these. */
  let missed: PageReport[] | undefined;

  const change = (sn: string, changes: Partial<OriginDevice>) =>
    setState(({ origins }) => ({
      origins: origins.map((origin) => (origin.device.sn === sn ? { ...origin, ...changes } : origin)),
    }));

  /** Forgets the devices that are no longer among these. */
  function keepOnly(devices: readonly DeviceRecord[]): void {
    const isKept = ({ device }: OriginDevice) => devices.some(({ sn }) => sn === device.sn);
    const { origins } = getState();
    for (const origin of origins) if (!isKept(origin)) endStreams(origin.device.sn);
    setState({ origins: origins.filter(isKept) });
  }

  /** Reads the devices. Each shows once it has answered, and what cannot be read stays as it was. */
  async function read(): Promise<void> {
    const isNewest = readings.begin();
    const reported: PageReport[] = [];
    missed = reported;
    const names = wanted ? wanted.split(' ') : [];
    const listed = names.length > 0 ? await readDevices() : [];
    if (!isNewest()) return;
    const devices = listed?.filter(
      (device) => device.online === DeviceOnlineState.online && names.some((identify) => isOrigin(device, identify)),
    );
    if (devices) keepOnly(devices);

    async function readOrigin(device: DeviceRecord): Promise<boolean> {
      const interfaces = await SECTION_READERS.interfaces(device);
      const streams = await SECTION_READERS.streams(device);
      if (!isNewest()) return false;
      const { origins } = getState();
      const old = origins.find((origin) => origin.device.sn === device.sn);
      const origin = {
        device,
        interfaces: interfaces ?? old?.interfaces ?? [],
        streams: streams ?? old?.streams ?? [],
      };
      playStreams(device, origin.streams);
      setState({ origins: [...origins.filter((other) => other !== old), origin] });
      reported.filter(({ protocolHeader }) => protocolHeader?.sn === device.sn).forEach(takeIn);
      return interfaces !== undefined && streams !== undefined;
    }
    const areWhole = await Promise.all((devices ?? []).map(readOrigin));
    if (!isNewest()) return;
    missed = undefined;
    if (devices && areWhole.every(Boolean)) retry.reset();
    else retry.later(read);
  }
  const readSoon = rateLimit(read, REREAD_EVERY_MS, { leading: false });

  const stopInputs = subscribe(({ interfaces, readingCount, origins, echoChoices }, old) => {
    if (echoChoices !== old.echoChoices) for (const { device, streams } of origins) playStreams(device, streams);
    if (interfaces === old.interfaces && readingCount === old.readingCount) return;
    const names = listOrigins(interfaces).join(' ');
    if (names === wanted && readingCount === old.readingCount) return;
    wanted = names;
    readSoon();
  });
  function takeIn(report: PageReport): void {
    const origin = getState().origins.find(({ device }) => device.sn === report.protocolHeader?.sn);
    if (!origin) return;
    const { sn } = origin.device;
    takeInReport(report, {
      read: (name) => (name === 'interfaces' ? origin.interfaces : getState()[name]) as never,
      change(name, make) {
        if (name === 'interfaces') change(sn, { interfaces: make(origin.interfaces as never) as never });
        if (name !== 'streams') return;
        const streams = make(origin.streams as never) as OriginDevice['streams'];
        playStreams(origin.device, streams);
        change(sn, { streams });
      },
      reread: (name) => (name === 'interfaces' || name === 'streams') && readSoon(),
      changeDevice(make) {
        const device = make(origin.device);
        if (!hasMoved(device, origin.device)) return;
        playStreams(device, origin.streams);
        change(sn, { device });
      },
      noteExchange() {},
      noteDeletion() {},
    });
  }
  const stopReports = onEveryReport((report) => {
    missed?.push(report);
    takeIn(report);
  });

  // A device that comes back is read again, and one that has left shows nothing.
  const stopDevices = useMiniPageStore.subscribe(({ deviceBaseList }, old) => {
    if (wanted && deviceBaseList !== old.deviceBaseList) readSoon();
  });

  return () => {
    // What still comes is dropped.
    readings.begin();
    readSoon.cancel();
    retry.reset();
    stopDevices();
    stopReports();
    stopInputs();
    for (const { device } of getState().origins) endStreams(device.sn);
  };
}
