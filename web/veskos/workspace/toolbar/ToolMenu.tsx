/*
 * Turns one description of a tool into a button, an entry of a menu or a group. An obstacle both
 * disables the tool and supplies the reason in its title. A group becomes a single disabled button
 * when none of its tools can be used, and otherwise opens them as a menu.
 */
import { Check, type LucideIcon } from 'lucide-react';
import type { ReactElement } from 'react';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { IconButton } from '../../foundation/ui/IconButton';
import { keepOnCanvas } from '../../foundation/ui/keepOnCanvas';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';

export interface Tool {
  labelId: MessageId;
  icon: LucideIcon;
  /** Why the tool is disabled. */
  obstacleId?: MessageId;
  /** Of a tool that switches something. In a menu it has a check mark while that is on. */
  isOn?: boolean;
  run(): unknown;
}

export function ToolButton({ labelId, icon, obstacleId, run, isPressed }: Tool & { isPressed?: boolean }) {
  const formatMessage = useFormatMessage();
  const label = formatMessage({ id: labelId });
  // Without an obstacle this stays undefined, and the button has only its label.
  const title = obstacleId && `${label}${colon()}${formatMessage({ id: obstacleId })}`;
  return (
    <IconButton
      icon={icon}
      label={label}
      title={title}
      aria-pressed={isPressed}
      disabled={Boolean(obstacleId)}
      onMouseDown={keepOnCanvas}
      onClick={() => run()}
    />
  );
}

export function ToolMenu({ tools, children }: { tools: readonly Tool[]; children: ReactElement }) {
  const formatMessage = useFormatMessage();
  // The label id is also the key, so it must be unique within a menu. A tool whose isOn is false
  // still gets the role of a checkbox, without the check mark, while undefined leaves a plain
  // entry.
  const items = tools.map(({ labelId, icon: Icon, obstacleId, isOn, run }) => ({
    key: labelId,
    label: formatMessage({ id: labelId }),
    icon: <Icon size={16} aria-hidden />,
    disabled: Boolean(obstacleId),
    title: obstacleId && formatMessage({ id: obstacleId }),
    // The wrapper keeps the arguments of the click away from run, which may be a handler with
    // optional parameters of its own.
    onClick: () => run(),
    ...(isOn !== undefined && {
      role: 'menuitemcheckbox',
      'aria-checked': isOn,
      extra: isOn && <Check size={16} aria-hidden />,
    }),
  }));
  return <PopupMenu items={items}>{children}</PopupMenu>;
}

/** Several tools behind one button, which is disabled when all of them are. */
export function ToolGroup({ labelId, icon, tools }: Pick<Tool, 'labelId' | 'icon'> & { tools: readonly Tool[] }) {
  const formatMessage = useFormatMessage();
  // The reason shown is that of the first tool, even if the others are blocked for different ones.
  // The list must not be empty: every holds for an empty list too, and then there is no first tool
  // to take it from.
  if (tools.every(({ obstacleId }) => obstacleId))
    return <ToolButton {...(tools[0] as Tool)} labelId={labelId} icon={icon} />;
  return (
    <ToolMenu tools={tools}>
      <IconButton
        className="opens-menu"
        icon={icon}
        label={formatMessage({ id: labelId })}
        aria-haspopup="menu"
        onMouseDown={keepOnCanvas}
      />
    </ToolMenu>
  );
}
