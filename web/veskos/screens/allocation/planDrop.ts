// What dropping a connector would do. The drag shows it and the drop does it, so the two never disagree.

import type { Size } from '../../../common/geometry/shapes';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { withCrop } from '../../device/screenRules/feathers';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { hasOutputDeviceModeMismatch } from '../../device/screenRules/screenRecords';
import { describeDeviceObstacle } from '../../device/settings/deviceRules';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo, readDeviceLayerList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { OutputDropTarget } from '../canvas/ScreenCanvasController';
import { placeOutput } from '../editor/moveOutputs';
import { isPlaceholderScreen } from '../lifecycle/isPlaceholderScreen';
import type { Outputs, ScreenOutput } from '../mosaic/changeOutputs';
import { findEditObstacle, isEmptied } from '../mosaic/findEditObstacle';
import { useScreenStore } from '../stores/screenStore';
import { type Connector, findConnector, mapUsedInterfaces } from './connectors';
import { placeNewOutput } from './placeNewOutput';

/** A connector that is dropped on a screen. Without a point, a key has sent it there. */
export interface ConnectorDrop extends Partial<OutputDropTarget> {
  guid: string;
  connector: Pick<Connector, 'sn' | 'interfaceId'>;
}

export interface DropPlan {
  refusal?: undefined;
  connector: Connector;
  output: ScreenOutput;
  replaced: ScreenOutput | undefined;
  /** All outputs of the screen afterwards. */
  outputList: Outputs;
  /** The screen has another type now, and loses its layers with it. */
  clearsScreen: boolean;
  /** The other screen that has to give the connector up. */
  usedBy: ScreenRecord | undefined;
}

export function planDrop({ guid, connector: key, point, replaces }: ConnectorDrop): DropPlan | { refusal: string } {
  const { allScreen, mosaicDrafts } = useScreenStore.getState();
  const screen = findScreenByGuid(guid, allScreen);
  const connector = findConnector(key);
  const { outputs = [] } = screen?.mosaic ?? {};
  const hit = outputs.find(({ sn, interfaceId }) => sn === replaces?.sn && interfaceId === replaces.id);
  if (!screen || !connector || (replaces && !hit)) {
    return { refusal: formatMessage({ id: 'output-editor-screen-changed' }) };
  }

  const oldType = mosaicDrafts[guid]?.screenType ?? screen.type;
  const clearsScreen =
    oldType !== ScreenType.null && oldType !== connector.screenType && (outputs.length > 0 || hasLayers(screen));
  // Outputs of two types cannot share a screen, so its only one has to go.
  const replaced = clearsScreen && outputs.length === 1 ? outputs[0] : hit;
  const others = outputs.filter((output) => output !== replaced);
  const usedBy = mapUsedInterfaces(allScreen).get(bottomInterfaceKey(connector));
  const refusal = findScreenRefusal(screen, connector, usedBy) ?? findCompanyRefusal(connector, others, clearsScreen);
  if (refusal) return { refusal };

  const output = replaced
    ? toReplacement(connector, replaced)
    : placeOutput(toOutput(connector, connector.size), placeNewOutput(screen.mosaic, connector.size, point));
  const outputList = replaced ? outputs.map((old) => (old === replaced ? output : old)) : [...outputs, output];
  return { connector, output, replaced, outputList, clearsScreen, usedBy };
}

/** Whether a screen has layers, which it can lose also when it has no outputs. */
const hasLayers = ({ guid, snList }: ScreenRecord) =>
  snList
    .flatMap(readDeviceLayerList)
    .some((layer) => layer.layerIdObj.screenGuid === guid && !isBackgroundLayer(layer));

function findScreenRefusal(screen: ScreenRecord, { sn, isPulledOut }: Connector, usedBy: ScreenRecord | undefined) {
  const obstacle = findEditObstacle(screen) ?? describeDeviceObstacle('layout', sn);
  if (obstacle) return obstacle;
  if (isPulledOut) return formatMessage({ id: 'output-editor-card-out' });
  if (!screen.snList.includes(sn) && !isPlaceholderScreen(screen.guid) && !isEmptied(screen)) {
    return formatMessage(
      { id: 'output-editor-foreign-device' },
      { deviceName: readDeviceBaseInfo(sn)?.deviceName ?? sn },
    );
  }
  if (usedBy === screen) return formatMessage({ id: 'output-editor-already-here' });
  return usedBy && findEditObstacle(usedBy);
}

/** Why the connector cannot stand beside the outputs that stay. */
function findCompanyRefusal(connector: Connector, others: Outputs, isOfOtherType: boolean): string | undefined {
  if (others.length === 0) return undefined;
  if (isOfOtherType) return formatMessage({ id: 'output-editor-other-type' });
  const baseInfos = [connector, ...others].map(({ sn }) => ({ sn, data: readDeviceBaseInfo(sn) }));
  if (hasOutputDeviceModeMismatch({ sn: connector.sn, outputList: others }, baseInfos)) {
    return formatMessage({ id: 'screen-empty-match-version' });
  }
  return isSplitModeCompatible(others, connector) ? undefined : formatMessage({ id: 'output-editor-split-mix' });
}

const isSplitModeCompatible = (outputs: Outputs, { isSplit }: Connector) =>
  isSplit === outputs.every((output) => findConnector(output)?.isSplit);

function toOutput({ sn, interfaceId, name }: Connector, size: Size): ScreenOutput {
  const frame = { x: 0, y: 0, ...size };
  // An output without a rotation counts as one that can never be turned.
  const rotate = readDeviceXml(sn)?.feature()?.supports('ConnectRotate') && { enable: OnOff.off, angle: 0 };
  return {
    sn,
    interfaceId,
    name,
    interfaceOnline: OnOff.on,
    pos: frame,
    crop: frame,
    feather: [],
    area: [],
    ...(rotate && { rotate }),
  };
}

/**
 * Makes the output that replaces another. It feeds the same display, so it is turned and blended like the old one. A
 * crop is kept only on a frame of equal size.
 */
function toReplacement(connector: Connector, old: ScreenOutput): ScreenOutput {
  const { feather, rotate, area, pos, crop } = old;
  const { width, height } = connector.size;
  const size = rotate?.enable && rotate.angle % 180 !== 0 ? { width: height, height: width } : connector.size;
  const output = { ...toOutput(connector, size), ...(rotate && { rotate }) };
  const { x, y } = getOutputVisibleRect(old);
  return size.width === pos.width && size.height === pos.height
    ? { ...output, pos, crop, feather, area }
    : placeOutput(withCrop({ ...output, crop, feather, area }, output.crop), { x, y });
}
