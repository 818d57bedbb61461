import { Crop, type LucideIcon, Pencil, Trash2 } from 'lucide-react';
import { LayerSourceType } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { setSourceDialog } from './sourcePanelStore';

type Command = readonly [kind: 'createCrop' | 'renameCrop' | 'deleteCrop', label: MessageId, icon: LucideIcon];

const COMMANDS: Partial<Record<LayerSourceType, readonly Command[]>> = {
  [LayerSourceType.input]: [['createCrop', 'source-library-crop-new', Crop]],
  [LayerSourceType.crop]: [
    ['renameCrop', 'rename', Pencil],
    ['deleteCrop', 'common-delete', Trash2],
  ],
};

export function CropMenu({ source }: { source: LibrarySource }) {
  const formatMessage = useFormatMessage();
  const items = COMMANDS[source.sourceType]?.map(([kind, id, Icon]) => ({
    key: kind,
    icon: <Icon aria-hidden />,
    label: formatMessage({ id }),
    danger: kind === 'deleteCrop',
    onClick: () => setSourceDialog({ kind, source }),
  }));
  const label = formatMessage({ id: 'source-library-more' }, { name: source.name });
  return (
    items && (
      <PopupMenu items={items} placement="bottomRight">
        <IconButton className="more" size="small" icon="icon-more" label={label} />
      </PopupMenu>
    )
  );
}
