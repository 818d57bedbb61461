import { Button, type ButtonProps } from 'antd';
import { type Ref, useState } from 'react';
import { useKitSize } from '../../config/componentConfig';
import { KitIcon, type KitIconName } from '../iconFont';
import { joinClasses } from '../joinClasses';
import './button.css';

type ButtonRef = Ref<HTMLButtonElement | HTMLAnchorElement>;

export interface KitButtonProps extends ButtonProps {
  /** The icon by its usual meaning. It is used when no `icon` is given. */
  iconType?: keyof typeof ICON_OF_TYPE;
  loading?: boolean;
  /** Whether changes are waiting behind the button, which is then marked. */
  changeBtn?: boolean;
  /** Whether the button draws attention until it is clicked. */
  breathe?: boolean;
  parentRef?: ButtonRef;
  /** The button itself, by which tooltips and pop-overs find their anchor. */
  ref?: ButtonRef;
}

const ICON_OF_TYPE = { addLine: 'icon-add-line', loader: 'icon-loader-4-line' } satisfies Record<string, KitIconName>;

export function KitButton(props: KitButtonProps) {
  const {
    icon,
    iconType,
    loading,
    changeBtn,
    breathe = false,
    className,
    parentRef,
    ref,
    size,
    onClick,
    ...rest
  } = props;
  const [isAnswered, setAnswered] = useState(false);
  if (isAnswered && !breathe) setAnswered(false);

  return (
    <Button
      {...rest}
      ref={parentRef ?? ref}
      size={useKitSize(size)}
      icon={icon ?? (iconType && <KitIcon type={ICON_OF_TYPE[iconType]} />)}
      loading={loading && { icon: <KitIcon type={ICON_OF_TYPE.loader} /> }}
      className={joinClasses(
        className,
        changeBtn && 'change-btn change-status',
        breathe && !isAnswered && 'breathing-button-active',
      )}
      onClick={(event) => {
        setAnswered(breathe);
        onClick?.(event);
      }}
    />
  );
}
