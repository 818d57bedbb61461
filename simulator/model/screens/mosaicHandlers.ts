import type { SCREEN_MOSAIC_ENDPOINTS } from '../../../web/veskos/api/contract/screens/mosaic';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { EdgeFusionMode } from '../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo, SwitchedSize } from '../../../web/veskos/foundation/types/screen';
import { listWritable } from '../deviceStatus';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import type { ServiceState } from '../state';
import type { Step } from '../transact';
import { spreadOutputs } from './bezels';
import { changeScreens } from './changeScreens';
import { getOwnShares, getScreenByGuid, membersOf } from './lookups';
import { isRegularGrid } from './mosaicGeometry';
import { changeMosaics, settleMosaics } from './mosaics';
import { reportScreens } from './screenRecords';

const SIZE_TAGS = { edge: DeviceReportTag.screenEdgeTag, physicalSize: DeviceReportTag.screenPhysicalSizeTag };

const byGuid = ({ guid }: { guid: string }) => guid;

export const mosaicHandlers: Handlers<typeof SCREEN_MOSAIC_ENDPOINTS> = {
  'PUT vexhub/screen/mosaic': (step) => changeMosaics(step, step.body),

  'PUT vexhub/screen/mosaic/feather'(step) {
    for (const { guid, mosaicList } of step.body) {
      for (const { sn, mosaic } of listWritable(mosaicList, (share) => step.getDevice(share.sn))) {
        const device = step.getDevice(sn);
        const screen = getScreenByGuid(device, guid);
        for (const { interfaceId, feather, area } of mosaic.outputs) {
          const output = screen.mosaic.outputs.find((each) => each.interfaceId === interfaceId);
          Object.assign(
            output ?? refuse(`output ${interfaceId} is not on ${guid}`),
            feather && { feather },
            area && { area },
          );
        }
        reportScreens(step, device, DeviceReportTag.screenFeatherTag, [screen], tellBlending);
      }
    }
  },

  'PUT vexhub/screen/assess/edge-Fusion-mode': ({ body }) =>
    body.map(({ mosaic }) => ({
      mode: isRegularGrid(mosaic.outputs) ? EdgeFusionMode.basic : EdgeFusionMode.advanced,
    })),

  'POST vexhub/screen/edge-fusion-mode': (step) =>
    changeScreens(step, step.body, byGuid, {
      tag: DeviceReportTag.screenEdgeFusionModeTag,
      write(screen, { enable, mode = screen.edgeFusion.mode }) {
        const isWanted = enable || mode !== screen.edgeFusion.mode;
        if (isWanted && mode === EdgeFusionMode.basic && !isGrid(step.state, screen.guid)) {
          refuse('the basic mode needs a regular grid of outputs');
        }
        screen.edgeFusion = { enable, mode };
        requireBezelsOrBlending(screen);
      },
      tell: ({ edgeFusion, general }) => ({ ...edgeFusion, general }),
    }),

  'POST vexhub/screen/edge-fusion-flag': (step) =>
    changeScreens(step, step.body, byGuid, {
      tag: DeviceReportTag.screenEdgeFusionFlagTag,
      snList: step.body[0]?.snList,
      write: ({ edgeFusionFlag }, { enable, color }) => Object.assign(edgeFusionFlag, { enable, color }),
      tell: ({ edgeFusionFlag, general }) => ({ ...edgeFusionFlag, general }),
    }),

  'POST vexhub/screen/edge'(step) {
    const { guid, reqScreenEdge } = step.body;
    const [entry] = reqScreenEdge;
    if (!entry) return;
    const moved = membersOf(step.state, guid).flatMap((member) => spreadOutputs(step.state, member, entry.edge));
    setSize(step, guid, 'edge', [entry]);
    for (const share of moved) settleMosaics(step, share);
  },
  'POST vexhub/screen/physical-size': (step) =>
    setSize(step, step.body.guid, 'physicalSize', step.body.reqScreenPhysicalSize),
};

const isGrid = (state: ServiceState, guid: string) =>
  isRegularGrid(getOwnShares(state, guid).flatMap(({ screen }) => screen.mosaic.outputs));

const tellBlending = ({ mosaic }: DeviceScreenInfo) => ({
  outputs: mosaic.outputs.map(({ interfaceId, feather, area }) => ({ interfaceId, feather, area })),
});

function setSize<Field extends keyof typeof SIZE_TAGS>(
  step: Step,
  guid: string,
  field: Field,
  entries: Record<Field, SwitchedSize>[],
): void {
  changeScreens(step, entries, () => guid, {
    tag: SIZE_TAGS[field],
    write(screen, entry) {
      Object.assign(screen[field], entry[field]);
      requireBezelsOrBlending(screen);
    },
    tell: (screen) => ({ [field]: screen[field] }),
  });
}

function requireBezelsOrBlending({ edge, edgeFusion }: DeviceScreenInfo): void {
  if (edge.enable && edgeFusion.enable) refuse('edge compensation and edge fusion exclude each other');
}
