// The operations on cabinets and their outcomes. They outlive the page, so that an update which the operator has left
// alone is still shown truly afterwards.

import { create } from 'zustand';
import { readAnswer, sendOnce } from '../../api/changes/confirmChange';
import { repeatChange } from '../../api/changes/repeatChange';
import { describeRefusal, tellRefusal } from '../../api/changes/tellRefusal';
import { type ChangeReply, type Failure, isSuccess } from '../../api/client/serviceReply';
import {
  getCabinetConfig,
  postCabinetLocate,
  postCabinetUpgrade,
  putCabinetConfig,
  putCabinetRefresh,
  putCabinetRestart,
} from '../../api/endpoints/cabinets';
import { atEnd } from '../../api/stores/owners';
import { lastingOn } from '../../api/stores/terms';
import { valueSetting } from '../../device/settings/valueSetting';
import { UpgradeState } from '../../foundation/enums/cabinets';
import { logger } from '../../foundation/logging/logger';
import { colon } from '../../foundation/messages/colon';
import type { CabinetConfig } from '../../foundation/types/cabinet';
import { untilCabinetsAreDone } from '../../screens/led/untilCabinetsAreDone';
import { type CabinetMaintenanceRow, type FormatPainter, FormatReadState } from './cabinetRows';

type Row = Pick<CabinetMaintenanceRow, 'cabinetId' | 'cabinetID' | 'sn' | 'deviceName'>;

interface BoxMaintainState {
  /** The states by `cabinetId`. A cabinet without an entry had no operation. */
  statuses: Readonly<Record<string, UpgradeState>>;
  refreshingSns: ReadonlySet<string>;
  painter: FormatPainter & { sourceSn?: string; config?: CabinetConfig };
  /** The ports whose cabinets blink to be found, by serial number. */
  located: Readonly<Record<string, readonly number[]>>;
  /** The outcome of what has ended, until the operator has read it. It waits for one who is on another page. */
  report?: CabinetReport;
}

/**
 * The number of cabinets that have taken what was sent, and the reasons why others have not. Those of a device that has not
 * answered count as neither.
 */
export interface CabinetReport {
  successNum: number;
  failNum: number;
  /** The reasons, one for each device that refused. */
  reasons: readonly string[];
}

const PAINTER_OFF: FormatPainter = { isOn: false, reading: FormatReadState.unknown };

/** @owner page */
export const useBoxMaintain = create<BoxMaintainState>(() => ({
  statuses: {},
  refreshingSns: new Set(),
  painter: PAINTER_OFF,
  located: {},
}));

/** Adds an outcome to those that nobody has read yet. A success must not hide the failure of another operation. */
export function addReport({ successNum, failNum, reasons }: CabinetReport): void {
  if (successNum + failNum + reasons.length === 0) return;
  useBoxMaintain.setState(({ report }) => ({
    report: {
      successNum: successNum + (report?.successNum ?? 0),
      failNum: failNum + (report?.failNum ?? 0),
      reasons: [...new Set([...(report?.reasons ?? []), ...reasons])],
    },
  }));
}

export const closeReport = () => useBoxMaintain.setState({ report: undefined });

const setStatuses = (rows: readonly Row[], status: UpgradeState) =>
  useBoxMaintain.setState(({ statuses }) => ({
    statuses: { ...statuses, ...Object.fromEntries(rows.map(({ cabinetId }) => [cabinetId, status])) },
  }));

const bySn = <Entry extends { sn: string }>(entries: readonly Entry[]) =>
  [...new Set(entries.map(({ sn }) => sn))].map((sn): [string, Entry[]] => [
    sn,
    entries.filter((entry) => entry.sn === sn),
  ]);

/**
 * Lets the devices ask their cabinets again, all at the same time. `slots` has the slots to ask, by serial number. The
 * operator is told of a device that does not: the old states of its cabinets would pass for new ones.
 */
export function refreshCabinetStatus(slots: ReadonlyMap<string, readonly number[]>): void {
  for (const [sn, slotIds] of slots) void refreshDevice(sn, slotIds);
}

async function refreshDevice(sn: string, slotIds: readonly number[]): Promise<void> {
  const mark = (isRefreshing: boolean) =>
    useBoxMaintain.setState(({ refreshingSns }) => {
      const others = [...refreshingSns].filter((one) => one !== sn);
      return { refreshingSns: new Set(isRefreshing ? [...others, sn] : others) };
    });
  mark(true);
  try {
    const failure = await repeatChange(() => putCabinetRefresh({ slotIds: [...slotIds] }, { sn }));
    if (failure) {
      logger.error('[boxMaintainPresenter] 刷新箱体状态失败', failure);
      tellRefusal(sn, failure);
    } else await untilCabinetsAreDone(sn);
  } finally {
    mark(false);
  }
}

/** Restarts cabinets. One that was not restarted goes on as before, so its row shows no fault. */
export const restartCabinets = (rows: readonly Row[]) =>
  operate(
    rows,
    UpgradeState.restart,
    UpgradeState.normal,
    ({ sn, cabinetIDs }) => putCabinetRestart({ cabinetIDs }, { sn }),
    UpgradeState.normal,
  );

export const updateCabinets = (rows: readonly Row[], file: File) =>
  operate(rows, UpgradeState.progressing, UpgradeState.finish, ({ sn, cabinetIDs }) =>
    postCabinetUpgrade({ query: { sn, cabinetIDs }, form: { file } }, { sn }),
  );

export function applyFormat(rows: readonly Row[]): Promise<CabinetReport> {
  const { config } = useBoxMaintain.getState().painter;
  if (!config) return Promise.resolve({ successNum: 0, failNum: rows.length, reasons: [] });
  return operate(rows, UpgradeState.progressing, UpgradeState.formatUpgradeFinish, ({ sn, cabinetIDs }) =>
    putCabinetConfig({ cabinetIDs, config }, { sn }),
  );
}

interface DeviceShare {
  sn: string;
  cabinetIDs: number[];
}

/** Carries out an operation on all devices at once. What one refuses does not keep the others from it. */
async function operate(
  rows: readonly Row[],
  during: UpgradeState,
  after: UpgradeState,
  send: (share: DeviceShare) => Promise<ChangeReply>,
  afterFailure = UpgradeState.fail,
): Promise<CabinetReport> {
  setStatuses(rows, UpgradeState.waiting);
  const reasons: string[] = [];
  const counts = await Promise.all(
    bySn(rows).map(async ([sn, own]) => {
      setStatuses(own, during);
      const isLasting = lastingOn([sn]);
      const request = send({ sn, cabinetIDs: own.map(({ cabinetID }) => cabinetID) });
      const failure = await sendOnce(request);
      // Without an answer, the cabinets may be at work all the same.
      const areDone = (!failure || failure.isInDoubt) && (await untilCabinetsAreDone(sn));
      const failedIds = listFailedIds(await readAnswer(request));
      const isOver = !isLasting();
      if (failure && !isOver) reasons.push(`${own[0]?.deviceName}${colon()}${describeRefusal(failure)}`);
      // After the end of the project or the device the outcome cannot be seen from here, and concerns nobody any more.
      if (failure?.isInDoubt || isOver) {
        setStatuses(own, UpgradeState.unknown);
        return { successNum: 0, failNum: 0 };
      }
      const failing = own.filter(({ cabinetID }) => failure || !areDone || failedIds.includes(cabinetID));
      setStatuses(own, after);
      setStatuses(failing, afterFailure);
      return { successNum: own.length - failing.length, failNum: failing.length };
    }),
  );
  const sum = (count: keyof (typeof counts)[number]) => counts.reduce((total, one) => total + one[count], 0);
  return { successNum: sum('successNum'), failNum: sum('failNum'), reasons };
}

const listFailedIds = (data: unknown) =>
  (data as { failedCabinetIDs?: number[] } | undefined | null)?.failedCabinetIDs ?? [];

/** Switches the blinking of cabinets, by the id of their port. No device tells of it. */
const changeBlinking = valueSetting<boolean>({
  source: () => undefined,
  read: ({ sn, id }) => useBoxMaintain.getState().located[sn]?.includes(id) ?? false,
  draw(edits) {
    for (const { sn, id, value } of edits) noteLocated(sn, [id], value);
  },
  takesOff: (isOn) => !isOn,
  send: (edits, { sn }) =>
    postCabinetLocate(
      edits.map(({ id, value }) => ({ netPortID: id, enable: value })),
      { sn },
    ),
});

/** Makes the cabinets on these ports blink, or no longer. */
export async function locatePorts(ports: readonly { sn: string; netportID: number }[], enable: boolean): Promise<void> {
  await Promise.all(
    bySn(ports).map(async ([sn, own]) => {
      const ids = [...new Set(own.map(({ netportID }) => netportID))];
      const failure = await changeBlinking(
        ids.map((id) => ({ sn, id })),
        () => enable,
      );
      // Without an answer the cabinets may blink all the same, and are still to be stopped.
      if (enable && failure?.isInDoubt) noteLocated(sn, ids, true);
    }),
  );
}

const noteLocated = (sn: string, ids: readonly number[], isLocated: boolean) =>
  useBoxMaintain.setState(({ located }) => {
    const others = (located[sn] ?? []).filter((id) => !ids.includes(id));
    return { located: { ...located, [sn]: isLocated ? [...others, ...ids] : others } };
  });

function stopLocatingOn(sn: string): void {
  const ports = (useBoxMaintain.getState().located[sn] ?? []).map((netportID) => ({ sn, netportID }));
  void locatePorts(ports, false);
}

/** Stops the blinking, as nothing may blink on a wall once nobody looks for it. */
export const stopLocating = () => Object.keys(useBoxMaintain.getState().located).forEach(stopLocatingOn);

// Once its device has left the project, no view is left that could stop it.
atEnd('device', stopLocatingOn);

export const startFormat = () => useBoxMaintain.setState({ painter: { ...PAINTER_OFF, isOn: true } });
export const exitFormat = () => useBoxMaintain.setState({ painter: PAINTER_OFF });

// The cabinet that the table would go on showing as the source may have another configuration by then.
atEnd('device', (sn) => {
  if (useBoxMaintain.getState().painter.sourceSn === sn) exitFormat();
});

/** Reads the configuration of the source. If another source is chosen meanwhile, that one counts. */
export async function readFormat(source: CabinetMaintenanceRow): Promise<Failure | undefined> {
  const { sn, cabinetID, cabinetId, receivingCardModelName: sourceModel } = source;
  const isCurrent = () => useBoxMaintain.getState().painter.sourceId === cabinetId;
  const set = (painter: Omit<BoxMaintainState['painter'], 'isOn'>) =>
    useBoxMaintain.setState({ painter: { isOn: true, ...painter } });
  const own = { sourceId: cabinetId, sourceSn: sn };
  set({ ...own, reading: FormatReadState.formatReadingProgressing });
  const reply = await getCabinetConfig({ cabinetID }, { sn });
  if (!isCurrent()) return undefined;
  if (!isSuccess(reply)) {
    set({ reading: FormatReadState.unknown });
    return reply;
  }
  set({ ...own, sourceModel, reading: FormatReadState.formatReadingFinish, config: reply.data.config });
  return undefined;
}
