import * as v from 'valibot';
import type { Rectangle } from '../../../common/geometry/shapes';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { changeNamed, replaceAll } from '../../device/reports/listChanges';
import { mergeReported } from '../../device/reports/mergeReported';
import { type BodySchema, oneOrMany, readBody, wholeRecord } from '../../device/reports/readReport';
import type { ReportHandlers, SignedReport } from '../../device/reports/reportBus';
import type { ScreenControlMode } from '../../foundation/enums/device';
import { AlarmKind } from '../../foundation/enums/monitoring';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import type { CurtainLayout } from '../../foundation/enums/screen';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { CanvasInfo, PlacedCabinet, SubScreenRecord } from '../../foundation/types/topology';
import { changeCanvases, changeLedShares, rereadWallAtRest } from '../led/loadLedScreens';
import { applyScreenNameReport } from './lifecycleReports';
import { orAsks } from './orAsks';
import { copyFields, type EntryReport, patchShares } from './screenEntries';

type General = Partial<Pick<DeviceScreenInfo, 'lowDelayEnable' | 'lowDelayInfo' | 'general'>> & {
  mode?: ScreenControlMode;
  layout?: CurtainLayout;
};

const writeGeneral = patchShares(({ mode, lowDelayEnable, lowDelayInfo, layout }: General, { ledScreenBaseInfo }) => ({
  screenWorkMode: mode,
  ledScreenBaseInfo: ledScreenBaseInfo && { mode },
  lowDelayEnable,
  lowDelayInfo,
  layerLayout: layout,
}));

const writePortBackup = patchShares(({ enableType, verify }: DeviceScreenInfo['netportBackup']) => ({
  netportBackup: { enableType, verify },
}));

const place = wholeRecord<PlacedCabinet>({ cabinetID: id, cabinetPosition: recordOf(), cabinetSize: recordOf() });
const MOVES = oneOrMany(v.object({ canvasID: id, topologyList: v.array(place) }));
const RECTS = oneOrMany(
  v.object({
    canvasId: id,
    realCabinetRect: recordOf<CanvasInfo['realCabinetRect']>(),
    correctCabinetRect: recordOf<Rectangle>(),
  }),
);
const ALARMS = listOf({ sn: v.string(), monitorAlarmInfo: v.object({ records: listOf({ kind: v.string() }) }) });
const WINDOWS = listOf({ id, window: recordOf<Rectangle>() });

/**
 * Makes the handler of a report about the topology. Each report is applied to what is stored, but tells a part only:
 * port loads and sub-screens change with the cabinets. They are read once the reports have come to rest.
 */
const aboutWall = <Body>(schema: BodySchema<Body>, apply: (sn: string, body: Body) => void) =>
  function applyWallReport(report: SignedReport<unknown>): void {
    const { sn } = report.protocolHeader;
    const body = readBody(schema, report);
    if (body !== undefined) apply(sn, body);
    rereadWallAtRest(sn);
  };

export const ledHandlers: ReportHandlers = {
  [Tag.ledScreenGeneralTag]: orAsks(
    (report: EntryReport<General>) => {
      applyScreenNameReport(report);
      writeGeneral(report);
    },
    // Without these it may be a report of the name alone, or tell that they are zero.
    ({ mode, lowDelayEnable, layout }) => [mode, lowDelayEnable, layout].includes(undefined),
  ),
  [Tag.screenOriginGamutTag]: copyFields('originGamut'),
  [Tag.netportBackupTag](report: Parameters<typeof writePortBackup>[0]) {
    writePortBackup(report);
    rereadWallAtRest(report.protocolHeader.sn);
  },
  [Tag.subScreenWindowTag]: aboutWall(WINDOWS, (sn, windows) =>
    changeLedShares(sn, (share) => {
      const old: readonly SubScreenRecord[] = share.subScreenList;
      const changed = changeNamed(old, 'id', windows, (one, { window }) => mergeReported(one, { window }));
      return changed === old ? share : { ...share, subScreenList: [...changed] };
    }),
  ),
  [Tag.canvasCabinetRectTag]: aboutWall(RECTS, (sn, rects) =>
    changeCanvases(sn, (canvas) => {
      const told = rects.find(({ canvasId }) => canvasId === canvas.canvasID);
      if (!told) return canvas;
      const { realCabinetRect, correctCabinetRect } = told;
      return mergeReported(canvas, { realCabinetRect, correctCabinetRect });
    }),
  ),
  /** No other report tells that a cable was pulled. */
  [Tag.cabinetAlarmTag]: ({ protocolData }: SignedReport<unknown>) => {
    for (const { sn, monitorAlarmInfo } of v.is(ALARMS, protocolData) ? protocolData : []) {
      if (monitorAlarmInfo.records.some(({ kind }) => kind === AlarmKind.link)) rereadWallAtRest(sn);
    }
  },
  [Tag.cabinetMoveTag]: aboutWall(MOVES, (sn, moves) =>
    changeCanvases(sn, (canvas) => {
      const told = moves.findLast(({ canvasID }) => canvasID === canvas.canvasID);
      if (!told) return canvas;
      const old: readonly PlacedCabinet[] = canvas.topologyList;
      const topologyList = replaceAll(old, 'cabinetID', told.topologyList);
      return topologyList === old ? canvas : { ...canvas, topologyList: [...topologyList] };
    }),
  ),
};
