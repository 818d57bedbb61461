import { Checkbox } from 'antd';
import type { SyntheticEvent } from 'react';
import { getServicePictureUrl } from '../../../foundation/config/serviceAddress';
import type { StaticPicture } from '../../../foundation/types/consoleSettings';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { useTileOrder } from './useTileOrder';

interface StaticPictureCardProps {
  picture: StaticPicture;
  isEditing: boolean;
  selectedIds: readonly number[];
  /** The picture under the mouse, or -1. */
  hoveredId: number;
  tiles: ReturnType<typeof useTileOrder>;
  onToggle(id: number): void;
  onHover(id: number): void;
  onDelete(id: number): void;
}

/** Keeps a press on a control from beginning a drag. */
const preventDrag = (event: SyntheticEvent) => event.stopPropagation();

/** A picture of the smart screen, which can be dragged to another place of the show. */
export function StaticPictureCard(props: StaticPictureCardProps) {
  const { picture, isEditing, selectedIds, hoveredId, tiles, onToggle, onHover, onDelete } = props;
  const { id, path, order } = picture;
  const formatMessage = useFormatMessage();
  const isSelected = selectedIds.includes(id);
  const name = `${formatMessage({ id: 'dorazi-program-list' })} ${order}`;
  return (
    <li
      className="static-picture"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the picture is moved by keys
      tabIndex={0}
      onPointerDown={(press) => tiles.startDrag(press, id, () => isEditing && onToggle(id))}
      onKeyDown={(press) => tiles.pressKey(press, id)}
      onBlur={tiles.letGo}
      aria-label={name}
      data-picture={id}
      data-dragging={tiles.held?.id === id}
      data-highlighted={isEditing ? isSelected : hoveredId === id}
      style={{ order: tiles.order.indexOf(id) }}
      onMouseEnter={() => onHover(id)}
      onMouseLeave={() => onHover(-1)}
    >
      <img src={getServicePictureUrl(path)} alt="" draggable={false} />
      {isEditing && (
        // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps presses on the check box to themselves
        <span className="tick" onPointerDown={preventDrag} onKeyDown={preventDrag}>
          <Checkbox aria-label={name} checked={isSelected} onChange={() => onToggle(id)} />
        </span>
      )}
      <footer>
        <span className="ellipsis">{name}</span>
        <IconButton
          icon="icons-trash"
          size="small"
          label={formatMessage({ id: 'common-delete' })}
          onPointerDown={preventDrag}
          onKeyDown={preventDrag}
          onClick={() => onDelete(id)}
        />
      </footer>
    </li>
  );
}
