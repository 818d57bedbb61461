import { Tooltip } from 'antd';
import { useState } from 'react';
import { useKitMessage } from '../../config/useKitMessage';
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import './sliders.css';

interface TitleResetProps {
  /** The id of the element that says what is reset. */
  titleId: string;
  disabled?: boolean;
  onReset(): void;
}

/** The button beside the title of a value that puts it back to its default. */
export function TitleReset({ titleId, disabled, onReset }: TitleResetProps) {
  const message = useKitMessage();
  const [isTipOpen, setTipOpen] = useState(false);
  return (
    <Tooltip title={message('common-action-reset')} placement="bottom" open={isTipOpen} onOpenChange={setTipOpen}>
      <button
        type="button"
        className={joinClasses('fenn-slider-tool', disabled ? 'reset-img-disabled' : 'reset-img')}
        aria-label={message('common-action-reset')}
        aria-describedby={titleId}
        aria-disabled={disabled}
        onClick={() => {
          setTipOpen(false);
          if (!disabled) onReset();
        }}
      >
        <KitIcon type="icon-icon_zhongzhi" className="icon vesko-iconfont icon-icon_zhongzhi" />
      </button>
    </Tooltip>
  );
}
