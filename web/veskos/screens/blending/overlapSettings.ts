// What all devices of a screen have in common at the edges: the overlap, the mark that shows it on the wall, and the
// bezels between panels.
import type { FeatureElement } from '../../../kit/form/section';
import type { Setting } from '../../../kit/form/setting';
import { withFirstValue } from '../../../kit/form/withFirstValue';
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { postScreenEdge, postScreenEdgeFusionFlag } from '../../api/endpoints/screenOutput';
import { postSystemAuxiliaryAssessScreenEdge } from '../../api/endpoints/system';
import { getEdgeMarkColour } from '../../device/capabilities/fusionFeatures';
import { getLayerResourceState, isLiveBkgOverLimit } from '../../device/resources/resourceVerdict';
import { describeScreen, section } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { EdgeSide } from '../../foundation/enums/screen';
import { LayerResourceState } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { getLayerResourceMessageKey } from '../../foundation/tables/resourceMessages';
import type { DeviceScreenInfo, SwitchedSize } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { outputPreviewAtom } from '../editor/outputPreview';
import { readShare, type ScreenShare, screenSetting } from '../model/screenSetting';
import { untilLaidOut } from '../mosaic/runScreenMosaicTask';
import { layoutSetting } from '../settings/layoutSetting';
import { readScreen, useScreenStore } from '../stores/screenStore';
import {
  getOverlapLimit,
  handelBasicOverlapWidthReset,
  handleBasicOverLapWidthChange,
  readOverlapWidth,
} from './basicBlending';
import { handleSettingEdge, MAX_BEZEL_PX, withBezels } from './bezels';
import { findBezelObstacle, findBezelSizeObstacle, findBlendingObstacle } from './blendingObstacles';

/** The seams of one direction on a screen. */
export type ScreenSeams = ScreenRecord & { side: EdgeSide };

/** Descriptions say nothing of the overlap. Its reset lines the outputs up again. */
const NO_OVERLAP: FeatureElement = {
  child: () => NO_OVERLAP,
  number: (name) => (name === 'Value' ? 0 : undefined),
  numbers: () => [],
};

/** Logs the form's values beside those that were sent, with which a jump of the overlap can be explained. */
function withWidthLog(setting: Setting<ScreenSeams, { value: number }>): Setting<ScreenSeams, { value: number }> {
  const log = (step: string, width: number) => logger.info(`边缘融合宽度防跳变 ${step} ${width}`);
  const begin: typeof setting.begin = (screens) => {
    const gesture = setting.begin(screens);
    let width: number | undefined;
    return {
      ...gesture,
      move: (change) =>
        gesture.move((now, screen) => {
          const next = change(now, screen);
          width = next.value;
          log('handelFusionBasicData', width);
          return next;
        }),
      end() {
        if (width !== undefined) log('handelFusionBasicAfterChange', width);
        return gesture.end();
      },
    };
  };
  return {
    ...setting,
    begin,
    set(screens, change) {
      const gesture = begin(screens);
      gesture.move(change);
      return gesture.end();
    },
  };
}

/** How far neighbours overlap. The devices get the new places of the outputs when the gesture ends. */
export const overlapSection = section({
  titleId: 'edge-blend-width',
  setting: withWidthLog(
    layoutSetting<ScreenSeams, { value: number }>({
      read: ({ mosaic, side }) => ({ value: readOverlapWidth(mosaic.outputs, side) }),
      nameOf: ({ guid, side }) => `${guid} ${side}`,
      findObstacle: findBlendingObstacle,
      find({ guid, side }) {
        const screen = readScreen(guid);
        return screen && { ...screen, side };
      },
      guidOf: ({ guid }) => guid,
      toChange:
        ({ side }, { value }) =>
        (outputs) =>
          handleBasicOverLapWidthChange(outputs, side, value),
      cause: 'overlap',
    }),
  ),
  feature: () => NO_OVERLAP,
  fields: [
    {
      kind: 'slider',
      path: 'value',
      labelId: 'edge-blend-width',
      feature: 'Overlap',
      range: (_, { mosaic, side }) => ({ min: 0, max: getOverlapLimit(mosaic.outputs, side) }),
      reset: (_, { mosaic, side }) => ({
        value: readOverlapWidth(handelBasicOverlapWidthReset(mosaic.outputs, side), side),
      }),
    },
  ],
});

/** Gives a mark that never had a colour the one that its device proposes. Nobody would see a black one on the wall. */
function withColour(mark: DeviceScreenInfo['edgeFusionFlag'], { sn, type }: ScreenShare) {
  const { R, G, B } = mark.color;
  return R || G || B ? mark : { ...mark, color: getEdgeMarkColour(readDeviceXml(sn), type) };
}

/** A coloured mark of the overlap on the wall. */
export const edgeMarkSection = section({
  titleId: 'edge-blend-mark',
  setting: withFirstValue(
    screenSetting('edgeFusionFlag', {
      serves: 'screen',
      tag: DeviceReportTag.screenEdgeFusionFlagTag,
      findObstacle: ({ guid }) => findBlendingObstacle(guid),
      takesOff: ({ edgeFusionFlag }) => !edgeFusionFlag.enable,
      send: ([{ guid, edgeFusionFlag }], { sn, seq }, isAlone) =>
        postScreenEdgeFusionFlag([{ guid, ...edgeFusionFlag, ...(isAlone && { snList: [sn] }) }], { seq }),
    }),
    withColour,
  ),
  feature: (share) => describeScreen(share, 'Features.ProjectionFusion.EdgeColorFlag'),
  switchPath: 'enable',
  fields: [{ kind: 'colour', path: 'color', labelId: 'edge-blend-mark-color', feature: '' }],
});

/**
 * Why the bezels cannot be switched on. A screen that has lost its grid, or all outputs but one, can still get rid of
 * them.
 */
function findBezelSwitchObstacle({ enable, ...size }: SwitchedSize, { guid }: ScreenShare): MessageId | undefined {
  if (enable) return undefined;
  const hasGrid = handleSettingEdge(readScreen(guid)?.mosaic.outputs ?? [], { enable, ...size }) !== undefined;
  return findBezelSizeObstacle(guid) ?? (hasGrid ? undefined : 'screen-edges-no-grid');
}

/**
 * Counts the changes of bezels that are under way. They are sent one after another, and the blending waits for the
 * last.
 */
let runningCount = 0;
function countRunning(by: 1 | -1): void {
  runningCount += by;
  useScreenStore.getState().setIsSettingEdgeCompensation(runningCount > 0);
}

/**
 * Draws the gaps at once while the hand is on the control. The devices spread the outputs only when they have taken the
 * value.
 */
function withGapsAhead(setting: Setting<ScreenShare, SwitchedSize>): Setting<ScreenShare, SwitchedSize> {
  return {
    ...setting,
    begin(shares) {
      const gesture = setting.begin(shares);
      const [share] = shares;
      let edge = share && setting.read(readShare(share));
      let drawn: ReturnType<typeof outputPreviewAtom.get>;
      /** Leaves the gaps of a newer gesture, which may have begun before this one was answered. */
      const lift = () => {
        if (outputPreviewAtom.get() === drawn) outputPreviewAtom.set(undefined);
      };
      return {
        move(change) {
          const isMoving = gesture.move(change);
          if (!isMoving || !share || !edge) {
            lift();
            return isMoving;
          }
          const next = change(edge, share);
          edge = next;
          drawn = { guid: share.guid, change: (outputs) => withBezels(outputs, next) };
          outputPreviewAtom.set(drawn);
          return true;
        },
        end: () => gesture.end().finally(lift),
        cancel() {
          gesture.cancel();
          lift();
        },
      };
    },
  };
}

/** Makes room for the frames of panels, so that a picture goes on behind them. The devices spread the outputs. */
export const bezelSection = section({
  titleId: 'LCD-edge-compenstaion',
  setting: withGapsAhead(
    screenSetting('edge', {
      serves: 'screen',
      tag: DeviceReportTag.screenEdgeTag,
      findObstacle: findBezelObstacle,
      check: ([entry]) => (entry ? hasRoomForBezels(entry) : Promise.resolve(false)),
      async send([{ guid, edge }], { seq }) {
        countRunning(1);
        try {
          return await postScreenEdge({ guid, reqScreenEdge: [{ edge }] }, { seq });
        } finally {
          countRunning(-1);
        }
      },
    }),
  ),
  switchPath: 'enable',
  findSwitchObstacle: findBezelSwitchObstacle,
  fields: [
    {
      kind: 'slider',
      path: 'width',
      labelId: 'screen-attr-virtual-point-width',
      range: () => ({ min: 0, max: MAX_BEZEL_PX }),
      findObstacle: (_, { guid }) => findBezelSizeObstacle(guid),
    },
    {
      kind: 'slider',
      path: 'height',
      labelId: 'screen-attr-virtual-point-height',
      range: () => ({ min: 0, max: MAX_BEZEL_PX }),
      findObstacle: (_, { guid }) => findBezelSizeObstacle(guid),
    },
  ],
});

/**
 * Asks the devices whether the layers still fit. Those that lie over a seam grow with the gap, and may then need more
 * than the devices have.
 */
async function hasRoomForBezels({ guid, edge }: Pick<DeviceScreenInfo, 'guid' | 'edge'>): Promise<boolean> {
  // A layout that came after the bezels would close their gaps again.
  await untilLaidOut(guid);
  const wish = handleSettingEdge(readScreen(guid)?.mosaic.outputs ?? [], edge);
  if (!wish && edge.enable) {
    toast.warning(formatMessage({ id: 'screen-edges-no-grid' }));
    return false;
  }
  countRunning(1);
  try {
    const reply = await postSystemAuxiliaryAssessScreenEdge({ guid, reqScreenEdge: [{ edge: wish ?? edge }] });
    if (!isSuccess(reply)) {
      tellRefusal('', reply);
      return false;
    }
    if (isLiveBkgOverLimit(reply.data)) {
      logger.error(`设置边缘补偿，资源评估LiveBKG图层超限--${JSON.stringify(reply.data)}`);
      toast.error(formatMessage({ id: 'pgm-used-in-livebkg-tip' }));
      return false;
    }
    const state = getLayerResourceState(reply.data);
    if (state === LayerResourceState.notOver) return true;
    logger.error(`设置边缘补偿，资源评估超限--${JSON.stringify(reply.data)}`);
    toast.error(formatMessage({ id: getLayerResourceMessageKey(state) }));
    return false;
  } finally {
    countRunning(-1);
  }
}
