import { useState } from 'react';
import { PanelRadio } from '../../../kit/controls/smallControls';
import type { MessageId } from '../messages/lookup';

/** More tabs than these do not fit into one row without losing letters. */
const LONGEST_ROW = 5;

interface PanelRadioTabsProps {
  tabArray: readonly MessageId[];
  /** The tab that the owner has chosen. A click only asks the owner, who may have to ask the operator first. */
  clickedIndex?: number;
  /** The first tab to show, for an owner that does not choose one. */
  defaultIndex?: number;
  onClick(index: number): void;
}

/** The row of tabs at the top of an attribute panel. */
export function PanelRadioTabs({ tabArray, clickedIndex, defaultIndex = 0, onClick }: PanelRadioTabsProps) {
  const [shown, setShown] = useState({ clickedIndex, index: clickedIndex ?? defaultIndex });
  if (shown.clickedIndex !== clickedIndex) setShown({ clickedIndex, index: clickedIndex ?? 0 });
  return (
    <PanelRadio
      className={tabArray.length > LONGEST_ROW ? 'in-rows' : undefined}
      tabArray={tabArray}
      clickedIndex={shown.index}
      onClick={(index) => onClick(index)}
    />
  );
}
