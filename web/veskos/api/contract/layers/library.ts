import * as v from 'valibot';
import { EditTargetKind, RegionFlag } from '../../../foundation/enums/deviceData';
import { LayerTemplateType } from '../../../foundation/enums/layer';
import type { AssessCheckResult } from '../../../foundation/enums/source';
import type { LayerPresetContent, LayerPresetRecord } from '../../../foundation/types/layerPreset';
import type { LayerTemplate, TemplateCell } from '../../../foundation/types/layerTemplate';
import type { OsdFont, OsdTemplate } from '../../../foundation/types/osd';
import { type EndpointTable, ofDevice, ofService, returns } from '../endpoint';
import { id, listOf, onOff, recordOf, rgb } from '../fields';
import { LAYER_PRESET } from '../records/layerShapes';
import { OSD_TEMPLATE } from '../records/osdShapes';
import { ID, KEY_TEXT } from '../records/shape';
import { LAYER_TEMPLATE } from '../records/templateShapes';

const moduleType = v.enum(EditTargetKind);
const cells = v.array(recordOf<TemplateCell>());
const gridSize = v.pipe(id, v.minValue(1));
const grid = v.object({ row: gridSize, column: gridSize });

/**
 * The fields of a layout. The page sends `layout` as one grid, and devices give it back as a list of grids. Both forms
 * may be sent.
 */
const template = {
  moduleType,
  layout: v.union([grid, v.pipe(v.array(grid), v.nonEmpty())]),
  cells,
  combinationData: v.optional(cells),
  margin: v.optional(recordOf<Partial<LayerTemplate['margin']>>()),
  cellGap: v.optional(v.number()),
  radius: v.optional(v.number()),
};

const presetGeneral = v.object({ name: v.string(), labelColor: rgb });
const presetUse = listOf({ layerPresetId: id, layerIds: v.array(id) });

/** What a device keeps ready to be put on layers: layouts, layer presets, OSD templates and fonts. */
export const LAYER_LIBRARY_ENDPOINTS = {
  'GET layers/template': ofDevice({
    query: v.object({ moduleType }),
    reply: returns<LayerTemplate[]>([LAYER_TEMPLATE]),
  }),
  'PUT layers/template/create': ofDevice({ isInferred: true, body: v.object(template) }),
  'PUT layers/template': ofDevice({ isInferred: true, body: v.object({ templateId: id, ...template }) }),
  'DELETE layers/template': ofDevice({ body: listOf({ templateId: id, moduleType }) }),
  'PUT layers/template/select': ofDevice({
    timeoutMs: 20_000,
    isInferred: true,
    body: v.object({
      templateId: id,
      templateType: v.enum(LayerTemplateType),
      moduleType,
      guid: v.string(),
      sceneType: v.enum(RegionFlag),
      /** Whether the layers get their aspect ratio locked. */
      locked: v.optional(onOff),
    }),
  }),

  'GET vexhub/layers/layer-preset/list-detail': ofService({
    client: 'sharedApiClient',
    query: v.object({ projectId: v.string() }),
    reply: returns<{ list: { sn: string; layerPresetDetailInfo: { list: LayerPresetRecord[] } }[] }>({
      list: [{ sn: KEY_TEXT, layerPresetDetailInfo: { list: [LAYER_PRESET] } }],
    }),
  }),
  'PUT layers/layer-preset/create': ofDevice({
    client: 'sharedApiClient',
    body: v.array(v.intersect([recordOf<LayerPresetContent>(), v.object({ general: presetGeneral })])),
  }),
  /** Changes the name and colour of a preset. The body has the whole preset, but nothing else of it counts. */
  'PUT layers/layer-preset/apply-modify': ofDevice({
    client: 'sharedApiClient',
    body: listOf({ layerPresetId: id, general: presetGeneral }),
  }),
  'DELETE layers/layer-preset/delete': ofDevice({
    client: 'sharedApiClient',
    isInferred: true,
    body: listOf({ layerPresetId: id }),
  }),
  /** Asks whether the device has the resources to apply the preset. */
  'PUT layers/layer-preset/apply-access': ofDevice({
    client: 'sharedApiClient',
    timeoutMs: 15_000,
    isInferred: true,
    body: presetUse,
    reply: returns<{ layerId: number; state: AssessCheckResult }[]>([{ layerId: ID, state: 0 }]),
  }),
  'PUT layers/layer-preset/apply': ofDevice({
    client: 'sharedApiClient',
    timeoutMs: 15_000,
    isInferred: true,
    body: presetUse,
  }),

  'GET layers/osd/template-list': ofDevice({
    isInferred: true,
    reply: returns<{ presets: OsdTemplate[] }>({ presets: [OSD_TEMPLATE] }),
  }),
  'GET layers/osd/font-list': ofDevice({
    isInferred: true,
    reply: returns<{ list: OsdFont[] }>({ list: [{ id: ID, name: '', path: '' }] }),
  }),
} satisfies EndpointTable;
