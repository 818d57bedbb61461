import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { getThemeToken } from '../../../kit/theme/tokens';
import { toast } from '../../../kit/toast/toast';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { isDeviceOnline } from '../../api/stores/devicePageState';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { AbnormalCategory } from '../../foundation/enums/monitoring';
import { ScreenType } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import type { AlarmRecord } from '../../foundation/types/monitoring';
import type { LedScreenShare } from '../../foundation/types/topology';
import { InfoDialog } from '../../foundation/ui/InfoDialog';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { Toolbar } from '../../foundation/ui/Toolbar';
import { useNow } from '../../foundation/ui/useNow';
import { useScreenStore } from '../../screens/stores/screenStore';
import { PLAIN_LOOK } from '../../workspace/wall/diagram/paintWall';
import { WallDiagram } from '../../workspace/wall/diagram/WallDiagram';
import type { WallControl, WallMark } from '../../workspace/wall/diagram/WallView';
import { buildWallScene, toCabinetKey, type WallCabinet, type WallScene } from '../../workspace/wall/diagram/wallScene';
import { useWallSources } from '../../workspace/wall/useWallSources';
import { AlarmLog } from './AlarmLog';
import { cleanCabinetErrorBits } from './cleanCabinetErrorBits';
import { formatMeasure } from './describeAlarm';
import { MonitoredDevices } from './MonitoredDevices';
import { pickAbnormalCategory } from './monitoringRules';
import { useMonitorAlarms } from './useMonitorAlarms';
import './monitor.css';

const CATEGORIES = [AbnormalCategory.temperature, AbnormalCategory.voltage, AbnormalCategory.bitError];
const CATEGORY_LABELS = [
  'monitor-cabinet-temperature',
  'monitor-cabinet-voltage',
  'monitor-cabinet-error-bit',
] as const;
const MEASURES = {
  [AbnormalCategory.temperature]: 'temperature',
  [AbnormalCategory.voltage]: 'voltage',
  [AbnormalCategory.bitError]: 'errorBits',
} as const;
/** The colour of a cabinet with nothing wrong. */
const SOUND_COLOUR = '#17CF2A';
const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
/**
 * How long the wall may wait for its alarms before it is drawn without them. Drawing a large wall takes long, and this
 * way it is mostly drawn once instead of twice.
 */
const LONGEST_WAIT_MS = 500;

/** The page that shows what is wrong with the walls, and where. */
export function MonitorPage() {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText();
  const screens = useScreenStore(({ screenList }) => screenList).filter(
    ({ type, isSuperScreen }) => type === ScreenType.LED && !isSuperScreen,
  );
  const [wish, setWish] = useState<string>();
  const guid = screens.find(({ id }) => id === wish)?.id ?? screens[0]?.id;
  const [category, setCategory] = useState(AbnormalCategory.temperature);
  const [hours, setHours] = useState(24);
  // The time moves on, because the page may stay open for days.
  const nowMs = useNow(MINUTE_MS);
  const rangeTime = useMemo(() => ({ start: nowMs - hours * HOUR_MS }), [nowMs, hours]);
  const { alarms, failure, isLoaded, load } = useMonitorAlarms();
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  const [selection, setSelection] = useState<ReadonlySet<string>>(new Set());
  const [dialog, setDialog] = useState<'clean' | 'lost'>();
  const control = useRef<WallControl>(null);
  const awaited = useRef<{ sn: string; record: AlarmRecord }>(undefined);

  const sources = useWallSources(guid);
  const scene = useMemo(() => buildWallScene(sources), [sources]);
  const states = useMemo(
    () =>
      new Map(
        alarms.flatMap(({ sn, monitorAlarmInfo }) =>
          monitorAlarmInfo.cabinetStates.map((state) => [toCabinetKey(sn, state.id), state] as const),
        ),
      ),
    [alarms],
  );
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const marked = useMemo(() => {
    const online = devices.filter(isDeviceOnline).map(({ sn }) => sn);
    // The devices that are watched. Of the others nobody knows whether their cabinets are sound.
    const watched = new Set(alarms.map(({ sn }) => sn).filter((sn) => online.includes(sn)));
    return markCabinets(
      scene.cabinets.filter(({ sn }) => watched.has(sn)),
      states,
      category,
    );
  }, [scene, alarms, states, category, devices]);
  const look = useMemo(
    () => ({ ...PLAIN_LOOK, selection, outlines: marked.outlines, readings: marked.readings, showsColours: false }),
    [selection, marked],
  );

  const shown = sources.shares.map(({ sn, canvasInfoList }) => ({
    sn,
    cabinetIDs: canvasInfoList.flatMap(({ topologyList }) => topologyList.map(({ cabinetID }) => cabinetID)),
  }));
  const chosen = shown.map(({ sn, cabinetIDs }) => ({
    sn,
    cabinetIDs: cabinetIDs.filter((id) => selection.has(toCabinetKey(sn, id))),
  }));
  /** Counts the selected cabinets on this wall, without those that were selected on another one. */
  const chosenCount = chosen.flatMap(({ cabinetIDs }) => cabinetIDs).length;
  // The question is about this wall. When it is deleted, another one may take its place. A question about chosen cabinets
  // would be about all of them once the chosen ones have left.
  const isAboutAll = chosenCount === 0;
  useEffect(() => () => setDialog(undefined), [guid, isAboutAll]);

  function pick(cabinet: WallCabinet | undefined, isAdding: boolean): void {
    const next = new Set(isAdding ? selection : []);
    if (cabinet && !next.delete(cabinet.key)) next.add(cabinet.key);
    setSelection(next);
  }

  /** Shows the cabinet of a record on the wall, in the colours of what is wrong with it. */
  function locateLogRecordOnTopology(sn: string, record: AlarmRecord): void {
    if (record.cabinetID === undefined || !control.current) return;
    const { cabinetID } = record;
    const key = toCabinetKey(sn, cabinetID);
    const home = useLedScreenStore
      .getState()
      .ledScreenList.find((share) => share.sn === sn && holdsCabinet(share, cabinetID))?.guid;
    if (home && home !== guid) {
      setWish(home);
      // The other wall has to be drawn before the cabinet can be shown on it.
      awaited.current = { sn, record };
      return;
    }
    const found = control.current.zoomTodNodes([key]);
    logger.info('监控异常记录定位', { key, found });
    if (!found?.length) {
      setDialog('lost');
      return;
    }
    const cabinet = scene.find(key);
    if (cabinet) control.current.zoomTodNodes(listAround(cabinet, scene));
    setSelection(new Set([key]));
    const own = alarms.find((entry) => entry.sn === sn)?.monitorAlarmInfo.cabinetStates ?? [];
    const level = record.level === 'error' ? 'error' : 'warning';
    setCategory(
      CATEGORIES.find((one) => one === String(record.kind)) ?? pickAbnormalCategory(own, record.cabinetID, level),
    );
  }

  const locateAwaited = useEffectEvent(() => {
    const wanted = awaited.current;
    awaited.current = undefined;
    if (wanted) locateLogRecordOnTopology(wanted.sn, wanted.record);
  });
  useEffect(() => {
    if (scene.cabinets.length > 0) locateAwaited();
  }, [scene]);

  async function clean() {
    const refusal = await cleanCabinetErrorBits(shown, chosenCount > 0 ? chosen : []);
    if (!refusal) toast.success(formatMessage({ id: 'monitor-cabinet-error-bit-clean-success' }));
    await load();
    return refusal;
  }

  if (!guid) return <NoSelectionView message={describeEmpty('monitor-screen-empty')} />;
  return (
    <div className="monitor-page">
      <div className="wall">
        <Toolbar label={formatMessage({ id: 'monitor' })}>
          <SelectWithSuffix
            className="screen"
            aria-label={formatMessage({ id: 'monitor-log-display-screen' })}
            value={guid}
            options={screens.map(({ id, name }) => ({ value: id, label: name }))}
            onChange={(id: string) => setWish(id)}
          />
          <PanelRadioTabs
            tabArray={CATEGORY_LABELS}
            clickedIndex={CATEGORIES.indexOf(category)}
            onClick={(index) => setCategory(CATEGORIES[index] ?? AbnormalCategory.temperature)}
          />
          <span className="spring" />
          {isLoaded && (
            <span className="counts" role="status">
              {formatMessage({ id: 'monitor-cabinet-error' })} <strong data-count="error">{marked.errors}</strong>
              {formatMessage({ id: 'monitor-cabinet-warning' })} <strong data-count="warning">{marked.warnings}</strong>
            </span>
          )}
        </Toolbar>
        {(isLoaded || failure || isLate) && (
          <WallDiagram
            scene={scene}
            look={look}
            marks={marked.marks}
            label={formatMessage({ id: 'monitor' })}
            control={control}
            onPick={({ cabinet, isAdding }) => pick(cabinet, isAdding)}
            onBand={(cabinets, isAdding) =>
              setSelection(new Set([...(isAdding ? selection : []), ...cabinets.map(({ key }) => key)]))
            }
          />
        )}
      </div>
      <aside className="watch">
        <MonitoredDevices alarms={alarms} onChange={load} />
        <AlarmLog
          alarms={alarms}
          rangeTime={rangeTime}
          hours={hours}
          onHours={setHours}
          isLoaded={isLoaded}
          failure={failure && describeRefusal(failure)}
          onLocate={locateLogRecordOnTopology}
        />
        <footer>
          <KitButton data-command="clean" disabled={scene.cabinets.length === 0} onClick={() => setDialog('clean')}>
            {formatMessage({ id: 'monitor-cabinet-error-bit-clean' })}
          </KitButton>
        </footer>
      </aside>
      {dialog === 'clean' && (
        <ActionDialog titleId="monitor-cabinet-error-bit-clean" act={clean} onClose={() => setDialog(undefined)}>
          <p>{formatMessage({ id: 'monitor-cabinet-error-bit-clean-tips' })}</p>
          {chosenCount > 0 && (
            <p className="quiet">{formatMessage({ id: 'box-maintain-select-data' }, { num: chosenCount })}</p>
          )}
        </ActionDialog>
      )}
      {dialog === 'lost' && (
        <InfoDialog titleId="common-header-tips" onClose={() => setDialog(undefined)}>
          <p className="monitor-log-position-device-topology-tip">
            {formatMessage({ id: 'monitor-log-device-topology-exists' })}
          </p>
        </InfoDialog>
      )}
    </div>
  );
}

const holdsCabinet = ({ canvasInfoList }: LedScreenShare, id: number) =>
  canvasInfoList.some(({ topologyList }) => topologyList.some(({ cabinetID }) => cabinetID === id));

/**
 * The number of cabinets that are shown on each side of the one that is looked for, so that it is clear where it hangs.
 */
const SURROUNDINGS = 2;

function listAround({ x, y, width, height }: WallCabinet, { index }: WallScene): string[] {
  const area = {
    x: x - SURROUNDINGS * width,
    y: y - SURROUNDINGS * height,
    width: width * (2 * SURROUNDINGS + 1),
    height: height * (2 * SURROUNDINGS + 1),
  };
  return index.search(area).map(({ key }) => key);
}

/** Marks the cabinets in the colours of what is wrong with them. All tell their value, and the wrong ones in the mark. */
function markCabinets(
  cabinets: readonly WallCabinet[],
  states: ReadonlyMap<string, { abnormalStatus: Record<AbnormalCategory, { error: number; warning: number }> }>,
  category: AbnormalCategory,
) {
  const colours = getThemeToken(['error', 'attention']);
  const outlines = new Map<string, string>();
  const readings = new Map<string, string>();
  const marks: WallMark[] = [];
  let [errors, warnings] = [0, 0];
  for (const cabinet of cabinets) {
    if (!cabinet.record) continue;
    const counts = states.get(cabinet.key)?.abnormalStatus[category];
    const colour = counts?.error ? colours.error : counts?.warning ? colours.attention : undefined;
    outlines.set(cabinet.key, colour ?? SOUND_COLOUR);
    const { x, y, width, height, record } = cabinet;
    const text = formatMeasure(category, record.monitor[MEASURES[category]]);
    if (!colour) {
      readings.set(cabinet.key, text);
      continue;
    }
    if (counts?.error) errors++;
    else warnings++;
    // The mark covers the lower part, so that the number of the cabinet stays in view above it.
    marks.push({ x, y: y + height / 2, width, height: height / 2, colour, isFilled: true, text });
  }
  return { outlines, readings, marks, errors, warnings };
}
