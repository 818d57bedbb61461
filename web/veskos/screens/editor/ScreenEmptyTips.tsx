import type { ReactNode } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { ScreenType } from '../../foundation/enums/screen';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import '../../foundation/ui/noSelection.css';

interface ScreenEmptyTipsProps {
  /** Whether only the text is shown, without the picture, in a narrow view. */
  single?: boolean;
  screenType: ScreenType;
  children?: ReactNode;
}

export function ScreenEmptyTips({ single, screenType, children }: ScreenEmptyTipsProps) {
  const id = screenType === ScreenType.LED ? 'select-device-or-canvas-tip' : 'select-device-tip';
  return (
    <div className="empty-tips no-selection">
      {!single && <KitIcon type="nav-screens" strokeWidth={1.25} />}
      <p>{useFormatMessage()({ id })}</p>
      {children}
    </div>
  );
}
