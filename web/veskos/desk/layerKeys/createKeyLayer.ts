/*
 * Makes one layer for a key press, where no pointer tells the place. createKeyLayer hands a single
 * edit to runLayerEdits, and that edit plans the layer, has its resources assessed, sends it and
 * returns the reversal for the history. planLayer does the part without waiting: it picks source
 * and place, and returns undefined when no layer may be made, in most cases after a notice. The
 * page-wide `last` carries the place from one created layer to the next, so it is written only
 * after a creation has succeeded.
 */
import { isPointInRect } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { toast } from '../../../kit/toast/toast';
import { isSuccess } from '../../api/client/serviceReply';
import { getDeviceInputGroups, getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { formatAuxMessage } from '../../device/featureFiles/auxNames';
import { FIRST_LAYER_CREATE_OFFSET } from '../../device/placement/layerCreateOffset';
import { buildLayerAddParam } from '../../device/placement/newLayerEntry';
import { OVER_RESOURCE_NOTICE_MS } from '../../device/resources/resourceVerdict';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { type SourceItem, toInputSourceItem } from '../../device/sources/sourceItems';
import { ScreenType } from '../../foundation/enums/screen';
import { LayerResourceState } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { getLayerResourceMessageKey } from '../../foundation/tables/resourceMessages';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { EDIT_TIMEOUT_MS, isAffordable } from '../../layers/actions/editRequests';
import { isInTheWay } from '../../layers/actions/isInTheWay';
import { removeNewLayers } from '../../layers/actions/removeLayers';
import { sendCreation } from '../../layers/actions/sendCreation';
import { assessCreation } from '../../layers/assess/layerQuestions';
import { readStoredAspectLock } from '../../layers/attributes/storedAspectLock';
import { findPlaceForKey } from '../../layers/drop/findPlaceForKey';
import { readHeldCell } from '../../layers/drop/heldCell';
import { NOT_DONE, type RegionEdit, runLayerEdits } from '../../layers/history/layerHistory';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findLayerSceneBar } from '../../layers/lookups/editBars';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { setErrMsgVisible } from '../../layers/resourceNotices';

/** Where a key has made the last layer, and on which device. Outputs of two devices may have the same id. */
let last = { ...FIRST_LAYER_CREATE_OFFSET, sn: '' }; // @owner page

/**
 * Makes a layer on a region, with the first input of a device. The page has no such button, since there the operator
 * points to a place. Gives the key of the layer, or nothing when there is none.
 */
export async function createKeyLayer(
  region: ActivatedScreen,
  sn: string,
  keyPosition: number[] | null,
): Promise<DeviceKey | undefined> {
  // Filled from inside the edit. It stays undefined when the edit ends early or when the creation
  // returns an empty list.
  let made: DeviceKey | undefined;
  const screen = findEditorScreen(region.guid);
  // Read before the edit gets its turn, so the edit works with the cell held at the call, even if
  // another is held by then.
  const cell = screen && readHeldCell(sn, screen);
  const place = { sn, layerIdObj: { screenGuid: region.guid, sceneType: region.sceneType } };
  // The place depends on the layers that the edits before have made.
  const edit: RegionEdit = async (isAsSeen) => {
    // Asked here to spare the work, and again after the assessment, because the region may become
    // barred during the waits between.
    if (isInTheWay(findLayerSceneBar(place))) return NOT_DONE;
    const plan = planLayer(region, sn, cell);
    if (!plan) return NOT_DONE;
    const entry = { ...plan.entry, locked: await readStoredAspectLock(), keyPosition };
    const verdict = await assessCreation([entry], { sn, timeoutMs: EDIT_TIMEOUT_MS });
    if (!isSuccess(verdict)) logger.error(`[资源评估插件][WorkerBridge] 开图层评估失败：${JSON.stringify(verdict)}`);
    // A failed assessment has only been logged so far; isAffordable decides whether it stops the
    // layer. The other two checks come after the last wait before sending, so they judge the
    // present state and not the one that was planned for.
    if (!isAffordable(verdict, place) || !isAsSeen() || isInTheWay(findLayerSceneBar(place))) return NOT_DONE;
    const details = { layerType: entry.layerIdObj.type, sourceType: entry.source.general.sourceType };
    logger.info(`[perf][layer-create]: create start ${JSON.stringify(details)}`);
    const created = await sendCreation(sn, [entry]);
    if (!created) return NOT_DONE;
    // No result means that nothing was done. An empty list counts as done, but there is no layer
    // to reverse, so neither `last` nor the returned key changes.
    const [layer] = created;
    if (!layer) return { isDone: true };
    // The device goes in along with the place. An attempt that was refused never gets here, so the
    // next key starts from the same place again.
    last = { ...plan.next, sn };
    made = { sn, id: layer.layerId };
    return { isDone: true, reversal: removeNewLayers(sn, created) };
  };
  await runLayerEdits([place], [edit]);
  return made;
}

/**
 * Nothing is awaited in here, so all reads of the store belong to one moment. The next place is
 * returned rather than stored, since the layer may still be refused.
 */
function planLayer({ guid, sceneType }: ActivatedScreen, sn: string, cell: Rectangle | undefined) {
  const screen = findEditorScreen(guid);
  const source = findFirstInput(sn);
  if (!screen || !source) return undefined;
  // An LED screen may pass without outputs, because its canvases count in the check below.
  // isInTheWay is called just to show the notice, so its result is dropped.
  if (screen.type !== ScreenType.LED && screen.mosaic.outputs.length === 0) {
    isInTheWay('layer-create-warning-msg');
    return undefined;
  }
  // The device needs an output or a canvas on this screen. If the parts belong to devices A and B,
  // a key for C stops here, and so does one for an LED screen with neither outputs nor canvases.
  if (![...screen.mosaic.outputs, ...(screen.canvasInfoList ?? [])].some((part) => part.sn === sn)) {
    isInTheWay('layer-edit-no-outputs');
    return undefined;
  }

  const { point, next, fullOutputIds } = findPlaceForKey(source, screen, sceneType, last);
  const { screenResourceModel } = useEditorStore.getState();
  // A device that has not told of its resources yet has not said that its cards are full either.
  const allDevicesResourceData = findScreenByGuid(guid, screenResourceModel)?.deviceList;
  logger.info(`[layer-create][key-precheck] ${JSON.stringify({ allDevicesResourceData, sceneType })}`);
  const areKnown = allDevicesResourceData?.some((share) => share.sn === sn);
  // Without a share for this device, full outputs do not stop the plan, and the assessment in the
  // edit has the say. With a share, full outputs 3 and 4 become two entries of the notice, both
  // with this sn.
  if (areKnown && fullOutputIds) {
    const notice = {
      msg: formatMessage({ id: getLayerResourceMessageKey(LayerResourceState.isResourceOver) }),
      overResourceOutputs: fullOutputIds.map((id) => ({ sn, id })),
      closeTimeMs: OVER_RESOURCE_NOTICE_MS,
    };
    setErrMsgVisible(notice, { guid, screenScene: sceneType });
    return undefined;
  }
  const entry = buildLayerAddParam({
    source,
    screen,
    sceneType,
    point,
    cell,
    description: readDeviceXml(sn),
    namePrefix: `${formatMessage({ id: 'create-layer-name-prefix' })} `,
  });
  if (!entry) return undefined;
  // The window is tested as a point, so its size does not count. Other screen types skip this
  // check.
  if (screen.type === ScreenType.AUX && !isPointInRect(entry.window, screen.mosaic.window)) {
    toast.warning(formatAuxMessage(formatMessage, 'aux-layer-not-in-screen', readDeviceBaseInfo(sn)?.modelId));
    return undefined;
  }
  return { entry, next };
}

/** Finds the input that a new layer shows. Shared inputs come first, as on the keys. */
export function findFirstInput(sn: string): SourceItem | undefined {
  const device = readDeviceBaseInfo(sn);
  // Only the first input group is used. For an unknown device the list is empty, and the linked
  // inputs alone can supply the source.
  const own = device ? (getDeviceInputGroups(device)[0]?.list ?? []) : [];
  const item = toInputSourceItem([...getLinkedInterfaces(sn).map(withOriginSignal), ...own]);
  // The sn that was asked for overrides one that the item may carry, so a shared input counts for
  // this device too.
  if (item) return { ...item, sn };
  const { activatedScreen } = useEditorStore.getState();
  logger.info(`创建图层时，未找到屏幕Id或者源--${activatedScreen?.guid}, ${JSON.stringify({ sn })}`);
  return undefined;
}
