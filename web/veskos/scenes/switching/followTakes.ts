import * as v from 'valibot';
import { deviceManager } from '../../device/core/DeviceManager';
import { getPresetId } from '../../device/presets/presetList';
import { readBody } from '../../device/reports/readReport';
import { isOwnReport, listenToReports, type SignedReport } from '../../device/reports/reportBus';
import { REPORT_GRACE_MS } from '../../foundation/config/requestConstants';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { TakeReportStatus } from '../../foundation/enums/presets';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceSnapshot } from '../../foundation/stores/readDeviceSections';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { getLayerInPresetCache, getPresetListCache } from '../list/presets';
import { restoreLayersFromPresetCache } from '../load/layerRestore';
import { noteOthersWay } from './leftBehind';
import { endMove } from './moveTBar';
import { noteOthersSwitch } from './othersSwitches';
import { isTaking, listSwitchRuns, SwitchRun } from './SwitchRun';
import { toWay } from './switchScreens';
import { buildTakeLayers, durationOf, timedFromNow } from './takePictures';

type Report = SignedReport<unknown>;

/** A device's report that it has cut, with the screens on which it has. */
export const CUT_REPORT = v.array(v.object({ screenGuid: v.string() }));
const TAKE_REPORT = v.object({ status: v.number(), screenGuids: v.nullish(v.array(v.string()), []) });

/**
 * The part of a device's load report that names the preset, by its guid or the device's own number. Not all send it.
 */
const LOAD_REPORT = v.object({
  list: v.nullish(v.array(v.object({ presetId: v.optional(v.union([v.string(), v.number()])) })), []),
});

interface ForeignLoad {
  atMs: number;
  presetId?: string | number;
}

/** Within this time, the reports with which one take begins count as one. */
const SAME_TAKE_MS = 1000;

const { cut, take } = ScreenLoadingType;

/** Follows every cut and take to its end, whoever asked for it. Gives the function that ends it. */
export function followTakes(): () => void {
  /**
   * The starts that were reported, by serial number. A start counts once its device says that it takes, so that one
   * which comes twice or late moves no picture.
   */
  const announced = new Map<string, { guids: string[]; atMs: number }>();
  const lastLoads = new Map<string, ForeignLoad>();
  const isRecent = (atMs = -Infinity) => performance.now() - atMs < SAME_TAKE_MS;

  function openAnnounced(sn: string): void {
    const start = announced.get(sn);
    if (!start || !isTaking(sn)) return;
    announced.delete(sn);
    const load = lastLoads.get(sn);
    lastLoads.delete(sn);
    if (isRecent(start.atMs)) followForeignTake(sn, start.guids, isRecent(load?.atMs) ? load : undefined);
  }

  function onTake(report: Report): void {
    const { sn } = report.protocolHeader;
    const body = readBody(TAKE_REPORT, report);
    const own = findOwnRun(report);
    if (body?.status === TakeReportStatus.End) {
      announced.delete(sn);
      for (const run of own ? [own] : listForeignTakes()) run.noteEnd(sn);
    } else if (body?.status === TakeReportStatus.Start) {
      if (own) own.noteStart(sn);
      // A load by this page holds its screens and draws its fading by itself.
      else if (!isOwnReport(report.protocolHeader)) {
        announced.set(sn, { guids: body.screenGuids, atMs: performance.now() });
        openAnnounced(sn);
      }
    }
  }

  return stopAll(
    listenToReports({
      [Tag.screenTakeTag]: onTake,
      [Tag.presetApplyTag]: (report: Report) => {
        const presetId = readBody(LOAD_REPORT, report)?.list[0]?.presetId;
        lastLoads.set(report.protocolHeader.sn, { atMs: performance.now(), presetId });
      },
      [Tag.vexhubLayerCutTag]: (report: Report) =>
        (findOwnRun(report) ?? followForeignCut(report))?.noteEnd(report.protocolHeader.sn),
      [Tag.layerListTag]({ protocolHeader: { sn } }: Report) {
        // A list from before its end tells nothing of a switch, though both may come in one batch.
        const ended = listSwitchRuns().filter((run) => run.stages.get(sn) === 'ended');
        // The picture is taken away only after the stores have the list, whichever listener is called first.
        queueMicrotask(() => {
          for (const run of ended) run.noteLayerList(sn);
        });
      },
    }),
    deviceManager.watchSection(Key.baseInfo, openAnnounced),
  );
}

const listForeignTakes = () => listSwitchRuns().filter(({ isOwn, kind }) => !isOwn && kind === take);

/**
 * The switch of this page that a report answers: it has the source and the number of the request. What a small console
 * switches by itself has neither.
 */
function findOwnRun({ protocolHeader: header }: Report): SwitchRun | undefined {
  return isOwnReport(header)
    ? listSwitchRuns().find((run) => run.isOwn && run.seq === header.seq && run.stages.has(header.sn))
    : undefined;
}

/** What the switch of another console does to the preview. No report tells it, and all consoles have the same setting. */
const readWay = () => toWay(useEditorStore.getState().enableSwap);

/** Holds the screens of another console's cut until their new layers are known. */
function followForeignCut(report: Report): SwitchRun | undefined {
  const guids = readBody(CUT_REPORT, report)?.map(({ screenGuid }) => screenGuid);
  if (!guids || isOwnReport(report.protocolHeader)) return undefined;
  noteOthersSwitch(guids);
  noteOthersWay(guids, report.protocolHeader.sn, readWay());
  const run = new SwitchRun(cut).hold(guids);
  run.follow([report.protocolHeader.sn]);
  void endMove(guids, true);
  return run;
}

/**
 * Follows a take or load of another console on one device, and lets it fade in. No report tells the effect, so the
 * device's own is drawn, as it was last read and then as it is now. A preset may have a type of its own for it, and is
 * loaded with the general one otherwise. A load does not bring the preview on air, but the look of its preset, if that is
 * known.
 */
function followForeignTake(sn: string, guids: string[], load: ForeignLoad | undefined): void {
  const sharing = listForeignTakes().findLast((run) => guids.some((guid) => run.guids.includes(guid)));
  if (sharing?.stages.get(sn) === 'started') return;
  const run = sharing && !sharing.stages.has(sn) ? sharing : new SwitchRun(take);
  run.hold([...run.guids, ...guids]);
  run.follow([sn], Infinity);
  run.noteStart(sn);
  noteOthersSwitch(guids);
  if (!load) noteOthersWay(guids, sn, readWay());
  void endMove(guids);

  const preset = getPresetListCache(sn).find((share) =>
    [share.guid, getPresetId(share)].includes(load?.presetId ?? ''),
  );
  const detail = getLayerInPresetCache(sn).find(({ guid }) => guid === preset?.guid);
  function readDurationMs(): number {
    const { type, time } =
      deviceManager.getDeviceStoreByKey(sn, Key.switchEffectInfo) ?? useEditorStore.getState().switchEffect;
    return durationOf({ type: detail?.switchEffect.type || type, time });
  }
  const timing = timedFromNow(readDurationMs());
  run.checkAfter(timing.durationMs + REPORT_GRACE_MS, [sn]);
  const restored =
    load && preset ? restoreLayersFromPresetCache({ ...preset, detail }, RegionFlag.PGM, readDeviceSnapshot(sn)) : [];
  for (const guid of guids) {
    const coming = restored.find((content) => content.guid === guid)?.layers.map((layer) => ({ ...layer, sn }));
    if (load && !coming) continue;
    const shown = run.pictures.get(guid);
    run.pictures.show(guid, { ...buildTakeLayers(guid, [sn], shown, coming), timing: shown?.timing ?? timing });
  }
  void deviceManager.reloadSections(sn, [Key.switchEffectInfo]).then(() => {
    const durationMs = readDurationMs();
    if (durationMs !== timing.durationMs) run.pictures.retime(timing, { ...timing, durationMs });
  });
}
