import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { ASSESSMENT_ENDPOINTS } from '../../../web/veskos/api/contract/system/assessments';
import { AssessCheckResult } from '../../../web/veskos/foundation/enums/source';
import { evenWhileBusy, type Handlers } from '../handler';
import { getInput } from '../interfaces/lookups';
import { assessLayers, placementOf } from '../layers/assessLayers';
import { requireFittingSource } from '../layers/changeSource';
import { type DeviceRequest, getEntryLayer, type LayerEntry, requireOwnEntry } from '../layers/layerEntries';
import { getCard } from '../nodes/lookups';
import { getScreenByGuid } from '../screens/lookups';
import { assessScreens } from './assessScreens';

type LayerRequest = DeviceRequest<(LayerEntry & { window?: Rectangle })[]>;

const PASS = { state: AssessCheckResult.pass };

const listPlacements = ({ device, body }: LayerRequest) =>
  body.map((entry) => placementOf(device, getEntryLayer(device, entry), entry.window));

const assessChange = evenWhileBusy((request: LayerRequest) => assessLayers(request.device, listPlacements(request)));

const guidsOf = (entries: { guid: string }[]) => entries.map(({ guid }) => guid);

export const assessmentHandlers: Handlers<typeof ASSESSMENT_ENDPOINTS> = {
  'PUT system/auxiliary/assess/layers-create': evenWhileBusy(({ device, body }) => {
    const placements = body.map((entry) => {
      requireOwnEntry(device, entry);
      const { screenGuid, sceneType, type } = entry.layerIdObj;
      const screen = getScreenByGuid(device, screenGuid);
      return { screen, region: sceneType, window: entry.window, type, source: entry.source?.general, isNew: true };
    });
    return assessLayers(device, placements);
  }),

  'PUT system/auxiliary/assess/layers-copy': evenWhileBusy((request) => {
    const copies = listPlacements(request).map((original) => ({ ...original, isNew: true }));
    return assessLayers(request.device, copies);
  }),

  'PUT system/auxiliary/assess/layers-source': evenWhileBusy((request) => {
    const { device, body } = request;
    for (const entry of body) requireFittingSource(device, getEntryLayer(device, entry), entry.source.general);
    return assessChange(request);
  }),

  'PUT system/auxiliary/assess/layers-window': assessChange,
  'PUT system/auxiliary/assess/layers-scale-mode': assessChange,
  'PUT system/auxiliary/assess/layers-crop': assessChange,
  'PUT system/auxiliary/assess/layers-cutout': assessChange,
  'PUT system/auxiliary/assess/layers-cutfill': assessChange,
  'PUT system/auxiliary/assess/layers-aspect-ratio': assessChange,

  // These three add no layer.
  'PUT system/auxiliary/assess/switch-capacity': evenWhileBusy(() => {}),
  'PUT system/auxiliary/assess/mosaic-source': evenWhileBusy(({ device, body }) => {
    for (const { interfaceId } of body.sources) getInput(device, interfaceId);
    return [PASS];
  }),
  'PUT system/auxiliary/assess/subcard-mode': evenWhileBusy(({ device, body }) => {
    for (const entry of body.list) getCard(device, entry);
    return [PASS];
  }),

  'POST vexhub/system/auxiliary/assess/screen-thumb-timing': ({ state, body }) => assessScreens(state, guidsOf(body)),
  'POST vexhub/system/auxiliary/assess/screen-crop-mosaic': ({ state, body }) => assessScreens(state, guidsOf(body)),
  'POST vexhub/system/auxiliary/assess/screen-edge': ({ state, body }) => assessScreens(state, [body.guid]),
};
