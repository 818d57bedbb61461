import { isEqual } from '../../../common/isEqual';
import { repeatChange } from '../../api/changes/repeatChange';
import { putLayersTemplateSelect } from '../../api/endpoints/layers';
import { findLayer, getScreenLayers } from '../../device/layerRules/layerLookup';
import { EditTargetKind, RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import { activateScreen } from '../actions/activateScreen';
import { isAccepted, readLayersBack } from '../actions/editRequests';
import { isInTheWay } from '../actions/isInTheWay';
import { endRefs, refTo } from '../actions/layerRefs';
import { removeNewLayers } from '../actions/removeLayers';
import { moveLayersTo } from '../actions/windowSetting';
import { aspectSetting } from '../attributes/layerAspect';
import { readStoredAspectLock } from '../attributes/storedAspectLock';
import type { EditorLayer } from '../editorTypes';
import { inTurn } from '../history/inTurn';
import { type LayerEdit, NOT_DONE, type RegionEdit, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findSceneBar } from '../lookups/editBars';
import { activeScreenGuidAtom } from '../multiviewer/editedMultiviewer';
import { findScaleModes, returnScaleModes, type ScaleModes } from '../placement/returnScaleModes';
import { findToolObstacles } from '../placement/toolbarState';
import { layerLayouts, mvrTemplates } from './layoutLibrary';

/**
 * Applies a layout to the activated screen, or to the multiviewer that is being edited. The screen's main device puts
 * its own layers into the cells, and may create layers for the cells that are left over.
 */
export async function applyLayerLayoutTemplate(template: LayerTemplate): Promise<boolean> {
  const { templateId, templateIdObj } = template;
  const library = templateIdObj.moduleType === EditTargetKind.MVR ? mvrTemplates : layerLayouts;
  const multiviewer = activeScreenGuidAtom.get();
  // A key of the desk may have turned to a layer of another screen, which is out of sight.
  if (multiviewer) activateScreen({ guid: multiviewer, sceneType: RegionFlag.PGM });
  const { activatedScreen: scene, activatedScreenData: screen } = useEditorStore.getState();
  if (isInTheWay(findToolObstacles().layout) || !scene || !screen) return false;
  const { sn } = screen;
  const { guid, sceneType } = scene;
  const listLayers = () =>
    getScreenLayers(guid, useEditorStore.getState().layerList, [sceneType]).filter(
      (layer) => layer.sn === sn && !layer.fillId,
    );

  const edit: RegionEdit = async (isAsSeen) => {
    const locked = await readStoredAspectLock();
    const isGone = !(await library.areSame(sn, [template]));
    if (!isAsSeen() || isInTheWay(isGone ? 'layer-layout-gone' : findSceneBar(scene))) return NOT_DONE;
    const before = listLayers();
    const modes = findScaleModes(before);
    const body = {
      guid,
      sceneType,
      templateId,
      templateType: templateIdObj.type,
      moduleType: templateIdObj.moduleType,
      locked,
    };
    const seq = tagSequence.next(DeviceReportTag.screenTemplateTag);
    const failure = await repeatChange(() => putLayersTemplateSelect(body, { sn, seq }), {
      isStillMeant: () => isAsSeen() && !findSceneBar(scene),
    });
    if (!isAccepted(sn, failure)) return NOT_DONE;
    const reversal = (await readLayersBack(sn)) ? findWayBack(sn, { before, modes, after: listLayers() }) : undefined;
    if (!reversal) {
      // Whatever is pressed next is meant for the new look.
      endRefs((ref) => before.some((old) => old.sn === ref.sn && old.layerId === ref.layerId));
    }
    return { isDone: true, reversal };
  };
  return runLayerEdits([{ sn, layerIdObj: { screenGuid: guid, sceneType } }], [edit]);
}

/** What a layout has done to the layers that its device puts into cells. */
interface Application {
  before: EditorLayer[];
  /** The scale modes of the layers before. A layer in a cell has none. */
  modes: ScaleModes;
  after: EditorLayer[];
}

/**
 * Makes the edit that takes the layout back. Gives nothing when the device has removed a layer or given its id to
 * another, because then there is no way back.
 */
function findWayBack(sn: string, { before, modes, after }: Application): LayerEdit | undefined {
  if (!before.every((old) => isEqual(old.source, findLayer(after, old)?.source))) return undefined;
  const changedIn = (field: keyof EditorLayer) =>
    before.filter((old) => !isEqual(old[field], findLayer(after, old)?.[field]));
  const moved = changedIn('window');
  const made = after.filter((layer) => !findLayer(before, layer));
  return inTurn(
    ...(made.length > 0 ? [removeNewLayers(sn, made)] : []),
    ...(moved.length > 0 ? [moveLayersTo(new Map(moved.map((old) => [refTo(old), old.window])))] : []),
    aspectSetting.toEdit(changedIn('aspectRatio'), (aspect, layer) => findLayer(before, layer)?.aspectRatio ?? aspect),
    returnScaleModes(sn, modes),
  );
}
