import { Popover } from 'antd';
import type { LucideIcon } from 'lucide-react';
import { type ReactNode, useRef, useState } from 'react';
import { IconButton } from '../../foundation/ui/IconButton';

interface ToolPopoverProps {
  icon: LucideIcon;
  label: string;
  onOpen?(): void;
  /** The content of the panel. A function is given the way to close it. */
  children: ReactNode | ((close: () => void) => ReactNode);
}

/** A button of the toolbar with a small panel under it. The panel takes the keys while it is open. */
export function ToolPopover({ icon, label, onOpen, children }: ToolPopoverProps) {
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const panel = useRef<HTMLDivElement>(null);

  function close(): void {
    setOpen(false);
    button.current?.focus();
  }

  return (
    <Popover
      trigger="click"
      placement="bottom"
      arrow={false}
      destroyOnHidden
      open={isOpen}
      onOpenChange={(opens) => {
        setOpen(opens);
        if (opens) onOpen?.();
      }}
      afterOpenChange={(opened) => {
        if (opened && !panel.current?.contains(document.activeElement)) panel.current?.focus();
      }}
      content={
        <div
          ref={panel}
          className="tool-panel"
          role="dialog"
          aria-label={label}
          tabIndex={-1}
          onKeyDown={({ key }) => key === 'Escape' && close()}
        >
          {typeof children === 'function' ? children(close) : children}
        </div>
      }
    >
      <IconButton ref={button} icon={icon} label={label} aria-haspopup="dialog" aria-expanded={isOpen} />
    </Popover>
  );
}
