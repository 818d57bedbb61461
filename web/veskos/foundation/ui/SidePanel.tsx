import { createContext, type ReactNode, useContext, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { pageStorage } from '../storage/pageStorage';
import { IconButton } from './IconButton';
import { useFormatMessage } from './PageLanguage';
import './panels.css';

interface SidePanelProps {
  /** The name of the panel, which is used for its class and to remember whether it is folded. */
  name: string;
  side: 'left' | 'right';
  label: string;
  /** Any value whose changes open the panel, because the operator has asked for its contents. */
  opensFor?: unknown;
  children: ReactNode;
}

const ARROWS = { left: 'icon-arrow-left-double-line', right: 'icon-arrow-right-double-line' } as const;
const OPPOSITE = { left: 'right', right: 'left' } as const;

const FoldButtonContext = createContext<ReactNode>(null);

/** The button that folds the side panel around it. */
export const FoldButton = () => useContext(FoldButtonContext);

/** A column beside the work area. One of its headers has to contain a `FoldButton`. */
export function SidePanel({ name, side, label, opensFor, children }: SidePanelProps) {
  const formatMessage = useFormatMessage();
  const storageKey = `${name}-expanded`;
  const [isExpanded, setExpanded] = useState(() => pageStorage.getItem(storageKey) !== 'false');
  const [asked, setAsked] = useState(opensFor);
  if (asked !== opensFor) {
    setAsked(opensFor);
    if (opensFor) setExpanded(true);
  }

  const buttonRef = useRef<HTMLButtonElement>(null);
  function toggle(): void {
    pageStorage.setItem(storageKey, String(!isExpanded));
    flushSync(() => setExpanded(!isExpanded));
    // The pressed button has given way to the one that turns this back. That takes the focus, for those who work by key.
    buttonRef.current?.focus();
  }

  const button = (
    <IconButton
      ref={buttonRef}
      id={`${isExpanded ? 'fold' : 'unfold'}-${name}`}
      icon={ARROWS[isExpanded ? side : OPPOSITE[side]]}
      label={formatMessage({ id: isExpanded ? 'cabinet-click-retract' : 'cabinet-click-expand' })}
      onClick={toggle}
    />
  );
  return (
    <aside className={`side-panel ${name}`} data-side={side} data-expanded={isExpanded} aria-label={label}>
      {isExpanded ? <FoldButtonContext value={button}>{children}</FoldButtonContext> : button}
    </aside>
  );
}
