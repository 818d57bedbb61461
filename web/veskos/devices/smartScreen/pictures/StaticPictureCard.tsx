import { useSortable } from '@dnd-kit/sortable';
import { CSS } from '@dnd-kit/utilities';
import { Checkbox } from 'antd';
import type { SyntheticEvent } from 'react';
import { getServicePictureUrl } from '../../../foundation/config/serviceAddress';
import type { StaticPicture } from '../../../foundation/types/consoleSettings';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

interface StaticPictureCardProps {
  picture: StaticPicture;
  isEditing: boolean;
  selectedIds: readonly number[];
  /** The picture under the mouse, or -1. */
  hoveredId: number;
  /** Keeps a press on a control from beginning a drag. */
  preventDrag(event: SyntheticEvent): void;
  onToggle(id: number): void;
  onHover(id: number): void;
  onDelete(id: number): void;
}

/** A picture of the smart screen, which can be dragged to another place of the show. */
export function StaticPictureCard(props: StaticPictureCardProps) {
  const { picture, isEditing, selectedIds, hoveredId, preventDrag, onToggle, onHover, onDelete } = props;
  const { id, path, order } = picture;
  const formatMessage = useFormatMessage();
  const { attributes, listeners, setNodeRef, transform, transition, isDragging } = useSortable({ id });
  // The buttons inside would be lost to a screen reader if the picture were one too.
  const { role: _, 'aria-disabled': __, ...description } = attributes;
  const isSelected = selectedIds.includes(id);
  const name = `${formatMessage({ id: 'dorazi-program-list' })} ${order}`;
  return (
    <li
      ref={setNodeRef}
      className="static-picture"
      {...description}
      {...listeners}
      onKeyDown={(event) => {
        // While the picture is moved, the arrow keys must not lead to its neighbours.
        if (isDragging) event.preventDefault();
        listeners?.onKeyDown?.(event);
      }}
      aria-label={name}
      data-picture={id}
      data-dragging={isDragging}
      data-highlighted={isEditing ? isSelected : hoveredId === id}
      style={{ transform: CSS.Transform.toString(transform), transition }}
      onMouseEnter={() => onHover(id)}
      onMouseLeave={() => onHover(-1)}
      onClick={() => isEditing && onToggle(id)}
    >
      <img src={getServicePictureUrl(path)} alt="" draggable={false} />
      {isEditing && (
        // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps presses on the check box to themselves
        <span className="tick" onPointerDown={preventDrag} onKeyDown={preventDrag}>
          <Checkbox
            aria-label={name}
            checked={isSelected}
            onClick={(event) => event.stopPropagation()}
            onChange={() => onToggle(id)}
          />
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
          onClick={(event) => {
            event.stopPropagation();
            onDelete(id);
          }}
        />
      </footer>
    </li>
  );
}
