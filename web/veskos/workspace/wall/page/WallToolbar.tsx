import type { MenuProps } from 'antd';
import { Eye, Lock, LockOpen, Ratio } from 'lucide-react';
import type { ReactNode, RefObject } from 'react';
import { ZOOM_STEP } from '../../../../common/geometry/viewport';
import { ToolbarActionId as Action, getToolbarTooltipId } from '../../../foundation/enums/messages';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { IconButton } from '../../../foundation/ui/IconButton';
import { keepOnCanvas } from '../../../foundation/ui/keepOnCanvas';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../../foundation/ui/PopupMenu';
import { Toolbar } from '../../../foundation/ui/Toolbar';
import { TOOL_ICONS } from '../../../foundation/ui/toolIcons';
import { useShortcuts } from '../../../foundation/ui/useShortcuts';
import type { WallControl } from '../diagram/WallView';
import { type TopologyViewOption, viewOptionsAtom } from '../viewOptions';
import type { OpenWall } from './useOpenWall';
import { toggleWallLock } from './wallCommands';

type Flag = {
  [Key in keyof TopologyViewOption]: TopologyViewOption[Key] extends boolean ? Key : never;
}[keyof TopologyViewOption];

const FLAGS: readonly [Flag, MessageId][] = [
  ['displayGrid', 'top-toolbar-grid'],
  ['displayTopology', 'wall-show-cables'],
  ['displayState', 'wall-show-states'],
  ['displayGroupName', 'wall-show-names'],
  ['displayOverlap', 'wall-show-overlaps'],
  ['displayBoxColor', 'wall-show-colours'],
  ['displayConfigSize', 'wall-show-sizes'],
];

interface WallToolbarProps {
  wall: OpenWall | undefined;
  control: RefObject<WallControl | null>;
  /** What stands at the right end of the bar. */
  children?: ReactNode;
}

export function WallToolbar({ wall, control, children }: WallToolbarProps) {
  const formatMessage = useFormatMessage();
  const options = useAtomValue(viewOptionsAtom);
  const fitAll = () => control.current?.fitAll();
  const fitSelection = () => control.current?.fitSelection();
  const zoomIn = () => control.current?.zoom(ZOOM_STEP);
  const zoomOut = () => control.current?.zoom(1 / ZOOM_STEP);
  useShortcuts({ 'Ctrl+-': zoomOut, 'Ctrl+=': zoomIn, 'Ctrl++': zoomIn, 'Ctrl+D': fitSelection, 'Ctrl+F': fitAll });

  const change = (fields: Partial<TopologyViewOption>) => viewOptionsAtom.set({ ...options, ...fields });
  const snapsToGrid = options.adsorptionObj === 'grid-adsorption';
  const items: MenuProps['items'] = [
    ...FLAGS.map(([key, id]) => ({
      key,
      label: formatMessage({ id }),
      onClick: () => change({ [key]: !options[key] }),
    })),
    { type: 'divider', key: 'snapping' },
    {
      key: 'box-adsorption',
      label: formatMessage({ id: 'top-toolbar-adsorbed-box' }),
      onClick: () => change({ adsorptionObj: 'box-adsorption' }),
    },
    {
      key: 'grid-adsorption',
      label: formatMessage({ id: 'top-toolbar-adsorbed-grid' }),
      onClick: () => change({ adsorptionObj: 'grid-adsorption' }),
    },
  ];
  const tools = [
    [Action.shrink, zoomOut],
    [Action.enlarge, zoomIn],
    [Action.fitSelect, fitSelection],
    [Action.fitScreen, fitAll],
  ] as const;
  const lockLabel = formatMessage({ id: wall?.isLocked ? 'top-toolbar-locked' : 'top-toolbar-unlocked' });

  return (
    <Toolbar label={formatMessage({ id: 'wall-view-options' })}>
      {tools.map(([action, run]) => (
        <IconButton
          key={action}
          icon={TOOL_ICONS[action]}
          label={formatMessage({ id: getToolbarTooltipId(action) })}
          onMouseDown={keepOnCanvas}
          onClick={run}
        />
      ))}
      <IconButton
        icon={Ratio}
        label={formatMessage({ id: 'top-toolbar-one-one' })}
        onMouseDown={keepOnCanvas}
        onClick={() => control.current?.showOneToOne()}
      />
      <hr />
      <PopupMenu
        items={items}
        selectedKeys={[
          ...FLAGS.flatMap(([key]) => (options[key] ? key : [])),
          snapsToGrid ? 'grid-adsorption' : 'box-adsorption',
        ]}
      >
        <IconButton
          icon={Eye}
          label={formatMessage({ id: 'wall-view-options' })}
          aria-haspopup="menu"
          onMouseDown={keepOnCanvas}
        />
      </PopupMenu>
      <IconButton
        icon={wall?.isLocked ? Lock : LockOpen}
        label={lockLabel}
        aria-pressed={Boolean(wall?.isLocked)}
        disabled={!wall}
        onMouseDown={keepOnCanvas}
        onClick={() => wall && void toggleWallLock(wall)}
      />
      <span className="spring" />
      {children}
    </Toolbar>
  );
}
