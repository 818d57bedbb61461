import type { ReactNode } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { ScreenType } from '../../foundation/enums/screen';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import '../../foundation/ui/noSelection.css';

interface ScreenEmptyTipsProps {
  /** Whether only the text is shown, without the picture, in a narrow view. */
  single?: boolean;
  screenType: ScreenType;
  /** Whether the screen has a device already, so that something else is lacking. */
  hasDevice?: boolean;
  children?: ReactNode;
}

export function ScreenEmptyTips({ single, screenType, hasDevice, children }: ScreenEmptyTipsProps) {
  const [lackingId, withoutDeviceId] =
    screenType === ScreenType.LED
      ? (['wall-no-canvas', 'select-device-or-canvas-tip'] as const)
      : (['output-editor-none', 'select-device-tip'] as const);
  const id = hasDevice ? lackingId : withoutDeviceId;
  return (
    <div className="empty-tips no-selection">
      {!single && <KitIcon type="nav-screens" strokeWidth={1.25} />}
      <p>{useFormatMessage()({ id })}</p>
      {children}
    </div>
  );
}
