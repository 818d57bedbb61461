import { Popover } from 'antd';
import { Grid3x3, RefreshCw } from 'lucide-react';
import { useEffect, useState } from 'react';
import { bottomOf, getBoundingRect } from '../../../../common/geometry/rectangles';
import { toggleEntry } from '../../../../common/toggleEntry';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { CustomSwitch } from '../../../../kit/controls/smallControls';
import { applyByEnter } from '../../../../kit/form/applyByEnter';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { changeOrTell } from '../../../api/changes/changeOrTell';
import { putCabinetRefresh } from '../../../api/endpoints/cabinets';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { useCanvasGamutState } from '../../../api/stores/useCanvasGamutState';
import { QuickTopologyType } from '../../../foundation/enums/cabinets';
import type { MessageId } from '../../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { IconButton } from '../../../foundation/ui/IconButton';
import { keepOnCanvas } from '../../../foundation/ui/keepOnCanvas';
import { leaveEdit } from '../../../foundation/ui/leaveEdit';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../../foundation/ui/PopupMenu';
import { useScreenStore } from '../../../screens/stores/screenStore';
import { createEmptyPlaces } from '../edit/emptyPlaces';
import { checkSubArraysContinuous, getPortGroup } from '../edit/portGroups';
import {
  closeSwiftLayout,
  finishSwiftLayout,
  mappedCanvasesAtom,
  startSwiftLayout,
  swiftLayoutAtom,
  switchCabinetMapping,
} from '../edit/swiftLayout';
import { listUnsentCanvases, rewireCabinets, sendTopology, unsentCanvasesAtom } from '../edit/wallEdits';
import { clearWallSelection, toSelectedKeys } from '../edit/wallSelection';
import { PortRows } from '../ports/PortRows';
import { JorvikLiteButton, SendTopologyButton } from './bottomButtons';
import type { OpenWall } from './useOpenWall';
import { tellNoPortGroup } from './wallCommands';

const WINDINGS = Object.values(QuickTopologyType).filter((type): type is QuickTopologyType => typeof type === 'number');

/** The bar under the diagram. It says whose canvases and ports are shown, and how cabinets get onto them. */
export function WallBottom({ wall }: { wall: OpenWall }) {
  const { guid, sn, shares, scene, obstacle } = wall;
  const formatMessage = useFormatMessage();
  const { currentScreen } = useCanvasGamutState();
  const snList = currentScreen?.snList;
  const chosen = useLedScreenStore(({ currentCanvas }) => currentCanvas);
  const selected = useLedScreenStore(({ currentCabinetIdsMap }) => currentCabinetIdsMap);
  const swift = useAtomValue(swiftLayoutAtom);
  const unsent = useAtomValue(unsentCanvasesAtom);
  const isMapping = useAtomValue(mappedCanvasesAtom).has(sn);
  const [asked, askToStart] = useState<QuickTopologyType>();
  const [share] = shares;
  const canvases = share?.canvasInfoList ?? [];
  const chosenIds = canvases.map(({ canvasID }) => canvasID).filter((id) => chosen.get(sn)?.includes(id));
  // A chosen canvas may go with its card. Then nothing is chosen, and not all the others, until the next click.
  const canvasIds = chosen.has(sn) ? chosenIds : canvases.map(({ canvasID }) => canvasID);
  // The question ends with its wall, whose place another one may take, and with any of its canvases.
  useEffect(() => () => askToStart(undefined), [guid, sn, canvasIds.join()]);
  const selectLedEditDevice = (device: string) =>
    leaveEdit(() => useScreenStore.setState({ selectedDevice: [device] }));
  const deviceChoice = snList && snList.length > 1 && (
    <fieldset aria-label={formatMessage({ id: 'common-nav-devices' })}>
      {snList.map((device) => (
        <KitButton
          key={device}
          size="small"
          aria-pressed={device === sn}
          type={device === sn ? 'primary' : 'default'}
          onClick={() => selectLedEditDevice(device)}
        >
          {readDeviceBaseInfo(device)?.deviceName ?? device}
        </KitButton>
      ))}
    </fieldset>
  );
  // Of a device that has told nothing of the wall yet, there is nothing to show. The others can still be chosen.
  if (!share) {
    return (
      deviceChoice && (
        <section className="wall-bottom">
          <div className="tools">{deviceChoice}</div>
        </section>
      )
    );
  }

  const isUnsent = listUnsentCanvases(unsent, sn).length > 0;
  const noCanvasId = canvases.length > 0 ? 'select-device-or-canvas-tip' : 'wall-no-canvas';
  const layoutObstacle = obstacle ?? (canvasIds.length === 0 ? formatMessage({ id: noCanvasId }) : undefined);
  const describeWinding = (type: QuickTopologyType) => formatMessage({ id: `wall-winding-${type}` as MessageId });

  function chooseCanvas(canvasID: number): void {
    const ids = toggleEntry(chosenIds, canvasID);
    useLedScreenStore.setState({ currentCanvas: ids.length > 0 ? new Map([[sn, ids]]) : new Map() });
  }

  async function refresh(): Promise<void> {
    const slotIds = [
      ...new Set(canvases.filter(({ canvasID }) => canvasIds.includes(canvasID)).map(({ slotID }) => slotID)),
    ];
    await changeOrTell(sn, () => putCabinetRefresh({ slotIds }, { sn }));
  }

  function beginSwiftLayout(type: QuickTopologyType): void {
    const hasCabinets = canvases.some(
      ({ canvasID, topologyList }) => canvasIds.includes(canvasID) && topologyList.length > 0,
    );
    if (hasCabinets) askToStart(type);
    else start(type);
  }

  function start(type: QuickTopologyType): void {
    clearWallSelection();
    startSwiftLayout(sn, canvasIds, type);
  }

  function quickConnect(type: QuickTopologyType): void {
    const groups = getPortGroup(scene, toSelectedKeys(selected, []));
    if (checkSubArraysContinuous(groups)) void rewireCabinets(guid, selected, type);
    else tellNoPortGroup();
  }

  const toWindingItems = (run: (type: QuickTopologyType) => void) =>
    WINDINGS.map((type) => ({ key: String(type), label: describeWinding(type), onClick: () => run(type) }));

  return (
    <section className="wall-bottom">
      <div className="tools">
        {deviceChoice}
        <fieldset aria-label={formatMessage({ id: 'wall-canvas' }, { index: '' })}>
          {canvases.map(({ canvasID, canvasIndex }) => (
            <KitButton
              key={canvasID}
              size="small"
              type="text"
              aria-pressed={chosenIds.includes(canvasID)}
              data-canvas={canvasID}
              onMouseDown={keepOnCanvas}
              onClick={() => chooseCanvas(canvasID)}
            >
              {formatMessage({ id: 'wall-canvas' }, { index: canvasIndex + 1 })}
            </KitButton>
          ))}
        </fieldset>
        {/* Both sets of buttons keep their room, so that the wall does not move when one takes the place of the other. */}
        <div className="button-sets">
          {swift && (
            <div>
              <PopupMenu
                items={toWindingItems((type) => swiftLayoutAtom.set({ ...swift, type }))}
                selectedKeys={[String(swift.type)]}
              >
                <KitButton size="small" aria-haspopup="menu">
                  {describeWinding(swift.type)}
                </KitButton>
              </PopupMenu>
              <span className="spring" />
              <KitButton size="small" data-command="close-swift" onClick={closeSwiftLayout}>
                {formatMessage({ id: 'led-screen-cancel-screen-config' })}
              </KitButton>
              <KitButton
                size="small"
                type="primary"
                data-command="finish-swift"
                disabled={Boolean(obstacle) || swift.placed.length === 0}
                title={obstacle}
                onClick={() => void finishSwiftLayout(share)}
              >
                {formatMessage({ id: 'wall-swift-finish' })}
              </KitButton>
            </div>
          )}
          <div inert={swift !== undefined}>
            <PopupMenu items={toWindingItems(beginSwiftLayout)}>
              <KitButton
                size="small"
                aria-haspopup="menu"
                data-command="swift"
                disabled={Boolean(layoutObstacle)}
                title={layoutObstacle}
              >
                {formatMessage({ id: 'led-fast-config-screen' })}
              </KitButton>
            </PopupMenu>
            <PopupMenu items={toWindingItems(quickConnect)}>
              <KitButton
                size="small"
                aria-haspopup="menu"
                disabled={Boolean(obstacle) || selected.size === 0}
                title={obstacle}
                onMouseDown={keepOnCanvas}
              >
                {formatMessage({ id: 'screen-led-cabinet-quick-connect' })}
              </KitButton>
            </PopupMenu>
            <GridFormButton wall={wall} canvasId={canvasIds[0]} obstacle={layoutObstacle} />
            <IconButton
              icon={RefreshCw}
              label={formatMessage({ id: 'led-screen-renew-cabinet' })}
              disabled={canvasIds.length === 0}
              onMouseDown={keepOnCanvas}
              onClick={() => void refresh()}
            />
            {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch is inside. */}
            <label className="mapping">
              <CustomSwitch
                size="small"
                aria-label={formatMessage({ id: 'wall-mapping' })}
                disabled={canvasIds.length === 0 && !isMapping}
                checked={isMapping}
                checkedValue={true}
                uncheckedValue={false}
                onChange={(isOn) => void switchCabinetMapping(sn, isOn, canvasIds)}
              />
              {formatMessage({ id: 'wall-mapping' })}
            </label>
            <span className="spring" />
            <JorvikLiteButton />
            <SendTopologyButton onSend={() => void sendTopology(sn)} obstacle={obstacle} isPrimary={isUnsent} />
          </div>
        </div>
      </div>
      <PortRows wall={wall} isIdle={!swift} />
      {asked !== undefined && (
        <ActionDialog
          titleId="led-screen-open-screen-config"
          obstacle={layoutObstacle}
          act={async () => void start(asked)}
          onClose={() => askToStart(undefined)}
        >
          <p>{formatMessage({ id: 'led-screen-open-screen-config-tip' })}</p>
        </ActionDialog>
      )}
    </section>
  );
}

const FIELDS = [
  ['row', 'top-toolbar-layout-row', 100],
  ['column', 'top-toolbar-layout-column', 100],
  ['width', 'cabinet-size-w', 4096],
  ['height', 'cabinet-size-h', 4096],
] as const;

const INITIAL_GRID = { row: 3, column: 3, width: 128, height: 128 };

interface GridFormButtonProps {
  wall: OpenWall;
  canvasId: number | undefined;
  obstacle: string | undefined;
}

/** The button that draws rows and columns of empty places, under what is on the canvas already. */
function GridFormButton({ wall: { guid, scene }, canvasId, obstacle }: GridFormButtonProps) {
  const formatMessage = useFormatMessage();
  const [isOpen, setOpen] = useState(false);
  const [grid, setGrid] = useState(INITIAL_GRID);

  function draw(): void {
    const canvas = scene.canvases.find(({ canvasID }) => canvasID === canvasId);
    if (!canvas) return;
    const used = scene.cabinets.filter((one) => one.canvasKey === canvas.key);
    const top = used.length > 0 ? bottomOf(getBoundingRect(used)) - canvas.y : 0;
    const { row, column, width, height } = grid;
    const rects = Array.from({ length: row * column }, (_, at) => ({
      x: (at % column) * width,
      y: top + Math.floor(at / column) * height,
      width,
      height,
    }));
    setOpen(false);
    void createEmptyPlaces(guid, canvas.key, rects);
  }

  const content = (
    // biome-ignore lint/a11y/noStaticElementInteractions: The keys are those of the fields in it.
    <div className="quick-grid narrow-fields" onKeyDown={applyByEnter}>
      {FIELDS.map(([field, id, max]) => (
        <KitInputNumber
          key={field}
          aria-label={formatMessage({ id })}
          prefix={formatMessage({ id })}
          style={{ width: '100%' }}
          min={1}
          max={max}
          value={grid[field]}
          onChange={(value) => value !== '' && setGrid({ ...grid, [field]: Math.min(Math.max(Number(value), 1), max) })}
        />
      ))}
      <KitButton type="primary" className="apply" onClick={draw}>
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </div>
  );
  return (
    <Popover trigger="click" destroyOnHidden open={isOpen && !obstacle} onOpenChange={setOpen} content={content}>
      <IconButton icon={Grid3x3} label={formatMessage({ id: 'wall-draw-places' })} disabled={Boolean(obstacle)} />
    </Popover>
  );
}
