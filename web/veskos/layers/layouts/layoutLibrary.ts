// The layouts of one device: those for layers, of the main device of the activated screen, and those for the windows of
// a multiviewer. Devices do not report changes of layouts, so the page reads them again after each change of its own.

import { hasPart, isEqual } from '../../../common/isEqual';
import { changeAndRead } from '../../api/changes/confirmChange';
import { createOnce } from '../../api/changes/createOnce';
import { type ChangeReply, cancelledReply, type Failure, isSuccess } from '../../api/client/serviceReply';
import {
  deleteLayersTemplate,
  getLayersTemplate,
  putLayersTemplate,
  putLayersTemplateCreate,
} from '../../api/endpoints/layers';
import { ownedBy } from '../../api/stores/owners';
import type { TemplateShape } from '../../device/placement/templateCells';
import { findShare } from '../../device/screenRules/commonState';
import { EditTargetKind } from '../../foundation/enums/deviceData';
import { LayerTemplateType } from '../../foundation/enums/layer';
import { formatMessage } from '../../foundation/messages/lookup';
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

export interface LayoutDraft extends TemplateShape, Pick<LayerTemplate, 'cellGap' | 'radius'> {}

function createLayoutLibrary(name: string, moduleType: EditTargetKind) {
  const atom = ownedBy('device', createAtom<LayoutLibrary>(name, { sn: '' }));
  /**
   * What is known of each device. The atom has that of the device in view, while layers are dropped on the screens of
   * others too.
   */
  const libraries = ownedBy('device', new Map<string, LayoutLibrary>());
  const latestReadings = ownedBy('device', new Map<string, symbol>());

  /** Reads the layouts of a device, which need not be in view. Gives the failure, if there is one. */
  async function read(sn: string): Promise<Failure | undefined> {
    const reading = Symbol(sn);
    latestReadings.set(sn, reading);
    const reply = await getLayersTemplate({ moduleType }, { sn });
    if (latestReadings.get(sn) !== reading) return cancelledReply();
    const library: LayoutLibrary = isSuccess(reply)
      ? { sn, templates: (reply.data ?? []).map((template) => withAllParts(template, moduleType)) }
      : { sn, templates: libraries.get(sn)?.templates, failure: reply };
    libraries.set(sn, library);
    if (atom.get().sn === sn) atom.set(library);
    return library.failure;
  }

  /** Reads the layouts of the device that is in view from now on. */
  function load(sn: string): Promise<Failure | undefined> {
    atom.set({ sn, templates: libraries.get(sn)?.templates });
    return read(sn);
  }

  /**
   * Whether a device still has the layouts that the operator sees. Another console may have deleted one, and its id may
   * name a new one by now. No report tells of that, so they are read first.
   */
  async function areSame(sn: string, seen: readonly LayerTemplate[]): Promise<boolean> {
    await read(sn);
    const held = libraries.get(sn)?.templates ?? [];
    return seen.every((template) => held.some((one) => isEqual(one, template)));
  }

  /**
   * Changes layouts that are there, and reads them again. `isDone` gets the device's own ones as they are then. A try before
   * may have made this change, or `isTried`, without an answer.
   */
  async function change(
    sn: string,
    seen: readonly LayerTemplate[],
    request: () => Promise<ChangeReply>,
    isDone: (templates: readonly LayerTemplate[]) => boolean,
    isTried = isDone,
  ): Promise<Failure | string | undefined> {
    if (!(await areSame(sn, seen))) {
      if (isDone(listOwn(sn))) return undefined;
      if (!isTried(listOwn(sn))) return formatMessage({ id: 'layer-layout-gone' });
    }
    return changeAndRead(
      request(),
      () => read(sn),
      () => isDone(listOwn(sn)),
    );
  }

  const listOwn = (sn: string) => (libraries.get(sn)?.templates ?? []).filter(isCustomLayout);

  /** Creates a layout. Another one may have the same cells, so it has to have a new id. */
  async function create({ sn, draft }: { sn: string; draft: LayoutDraft }): Promise<Failure | undefined> {
    const known = listOwn(sn).map(({ templateId }) => templateId);
    const isMade = () => listOwn(sn).some((one) => !known.includes(one.templateId) && hasPart(one.cells, draft.cells));
    const body = { ...draft, moduleType };
    const send = () => putLayersTemplateCreate(body, { sn });
    return (await createOnce(`${sn} ${JSON.stringify(body)}`, send, () => read(sn), isMade)).failure;
  }

  /** What was last to become of the layouts that were opened for editing. */
  const tried = new WeakMap<LayerTemplate, LayoutDraft>();

  function edit({ sn, template, draft }: { sn: string; template: LayerTemplate; draft: LayoutDraft }) {
    const { templateId } = template;
    const holds = (wanted: LayoutDraft) => (now: readonly LayerTemplate[]) =>
      now.some((one) => one.templateId === templateId && hasPart(one, wanted));
    const isTried = holds(tried.get(template) ?? draft);
    tried.set(template, draft);
    const request = () => putLayersTemplate({ ...draft, templateId, moduleType }, { sn });
    return change(sn, [template], request, holds(draft), isTried);
  }

  return {
    atom,
    load,
    read,
    areSame,
    create,
    edit,
    remove: ({ sn, templates }: { sn: string; templates: readonly LayerTemplate[] }) =>
      change(
        sn,
        templates,
        () =>
          deleteLayersTemplate(
            templates.map(({ templateId }) => ({ templateId, moduleType })),
            { sn },
          ),
        (left) => !left.some((one) => templates.some(({ templateId }) => templateId === one.templateId)),
      ),
    /** The layout that was last applied to a device's share of a screen. Each device divides only its own. */
    findApplied(sn: string, screen: ScreenRecord): LayerTemplate | undefined {
      const applied = findShare(screen, sn)?.template;
      return libraries
        .get(sn)
        ?.templates?.find(
          ({ templateId, templateIdObj }) => templateId === applied?.id && templateIdObj.type === applied.type,
        );
    },
  };
}

/** Fills in the parts that devices leave out when they are empty. */
const withAllParts = (template: LayerTemplate, moduleType: EditTargetKind): LayerTemplate => ({
  ...template,
  templateIdObj: { ...template.templateIdObj, moduleType },
  cells: template.cells ?? [],
  combinationData: template.combinationData ?? [],
  margin: template.margin ?? { left: 0, top: 0, right: 0, bottom: 0 },
});

export const isCustomLayout = ({ templateIdObj }: LayerTemplate) => templateIdObj.type === LayerTemplateType.CUSTOMER;

/** The layouts for layers. */
export const layerLayouts = createLayoutLibrary('layout-library', EditTargetKind.LAYER);

/** The templates for the windows of a multiviewer. */
export const mvrTemplates = createLayoutLibrary('mvr-templates', EditTargetKind.MVR);
