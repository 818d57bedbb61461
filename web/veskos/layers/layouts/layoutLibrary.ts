// The layouts of one device, the main device of the activated screen. Devices do not report changes of layouts, so the
// page reads them again after each change of its own.
import { type Failure, isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import {
  deleteLayersTemplate,
  getLayersTemplate,
  putLayersTemplate,
  putLayersTemplateCreate,
} from '../../api/endpoints/layers';
import type { TemplateShape } from '../../device/placement/templateCells';
import { EditTargetKind } from '../../foundation/enums/deviceData';
import { LayerTemplateType } from '../../foundation/enums/layer';
import { createAtom } from '../../foundation/stores/atom';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

interface LayoutLibrary {
  sn: string;
  /** The layouts. They are absent until they have been read once. */
  templates?: readonly LayerTemplate[];
  /** Why the last reading has failed. */
  failure?: Failure;
}

export const layoutLibraryAtom = createAtom<LayoutLibrary>('layout-library', { sn: '' });

const moduleType = EditTargetKind.LAYER;

let latestReading = 0;

export async function loadLayerLayouts(sn: string): Promise<void> {
  const reading = ++latestReading;
  const old = layoutLibraryAtom.get();
  const known = old.sn === sn ? old.templates : undefined;
  layoutLibraryAtom.set({ sn, templates: known });
  const reply = await getLayersTemplate({ moduleType }, { sn });
  if (reading !== latestReading) return;
  layoutLibraryAtom.set(
    isSuccess(reply)
      ? { sn, templates: (reply.data ?? []).map(withAllParts) }
      : { sn, templates: known, failure: reply },
  );
}

/** Fills in the parts that devices leave out when they are empty. */
const withAllParts = (template: LayerTemplate): LayerTemplate => ({
  ...template,
  cells: template.cells ?? [],
  combinationData: template.combinationData ?? [],
  margin: template.margin ?? { left: 0, top: 0, right: 0, bottom: 0 },
});

export const isCustomLayout = ({ templateIdObj }: LayerTemplate) => templateIdObj.type === LayerTemplateType.CUSTOMER;

/** The layout that was last applied to the screen. */
export function findScreenLayout({ sn, template }: Pick<ScreenRecord, 'sn' | 'template'>): LayerTemplate | undefined {
  const library = layoutLibraryAtom.get();
  if (library.sn !== sn) return undefined;
  return library.templates?.find(
    ({ templateId, templateIdObj }) => templateId === template?.id && templateIdObj.type === template.type,
  );
}

export interface LayoutDraft extends TemplateShape, Pick<LayerTemplate, 'cellGap' | 'radius'> {}

export const createLayerLayout = ({ sn, draft }: { sn: string; draft: LayoutDraft }) =>
  changeLibrary(sn, putLayersTemplateCreate({ ...draft, moduleType }, { sn }));

export const editLayerLayout = ({ sn, templateId, draft }: { sn: string; templateId: number; draft: LayoutDraft }) =>
  changeLibrary(sn, putLayersTemplate({ ...draft, templateId, moduleType }, { sn }));

export const deleteLayerLayout = ({ sn, templateId }: { sn: string; templateId: number }) =>
  changeLibrary(sn, deleteLayersTemplate([{ templateId, moduleType }], { sn }));

/**
 * Reads the layouts again after a change, also after a failed one: a request that got no answer may have been carried
 * out.
 */
async function changeLibrary(sn: string, request: Promise<ServiceReply>): Promise<Failure | undefined> {
  const reply = await request;
  if (layoutLibraryAtom.get().sn === sn) void loadLayerLayouts(sn);
  return isSuccess(reply) ? undefined : reply;
}
