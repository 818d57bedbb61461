import { useState } from 'react';
import { StateMark } from '../../../../kit/controls/smallControls';
import { SearchInput } from '../../../../kit/controls/textInputs';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import type { Failure } from '../../../api/client/serviceReply';
import { useMediaList, useSelectedMedia } from '../../../desk/media/mediaLists';
import type { MediaServerDetail } from '../../../foundation/types/peripherals';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useTicks } from '../../../foundation/ui/useTicks';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';

const SEARCH_MAX_LENGTH = 64;

interface MediaServerListProps {
  isRead: boolean;
  failure?: Failure;
  onRetry(): void;
  onSelect(server: MediaServerDetail): void;
}

/**
 * The list of the media and audio servers that the service has found. One of them is selected, and its programmes stand
 * beside.
 */
export function MediaServerList({ isRead, failure, onRetry, onSelect }: MediaServerListProps) {
  const formatMessage = useFormatMessage();
  const { mediaList, deleteMideas } = useMediaList();
  const [selected] = useSelectedMedia();
  const [search, setSearch] = useState('');
  const shown = mediaList.filter(({ name }) => name.includes(search));
  const [doomedIds, askToDelete] = useTicks(mediaList.map(({ serverId }) => serverId));
  const doomed = mediaList.find(({ serverId }) => doomedIds?.includes(serverId));

  // The servers that were known before stay below the failure.
  const fault = failure && <ReadingFailure failure={failure} onRetry={onRetry} />;
  if (fault && !isRead) return fault;
  return (
    <div className="media-servers">
      {fault}
      <SearchInput
        id="search-media-servers"
        placeholder={formatMessage({ id: 'media-search-name-tips' })}
        value={search}
        onChange={(text) => setSearch(text.slice(0, SEARCH_MAX_LENGTH))}
      />
      {isRead && shown.length === 0 && (
        <p className="no-rows">{formatMessage({ id: mediaList.length > 0 ? 'search-data-empty' : 'no-signal' })}</p>
      )}
      <ul>
        {shown.map((server) => {
          const isSelected = server.serverId === selected?.serverId;
          return (
            <li key={server.serverId} className="list-row" data-server={server.serverId} data-selected={isSelected}>
              <button type="button" aria-pressed={isSelected} onClick={() => onSelect(server)}>
                <StateMark tone={server.state ? 'good' : 'quiet'}>
                  {formatMessage({ id: server.state ? 'device-state-online' : 'offline' })}
                </StateMark>
                <span className="ellipsis" title={server.name}>
                  {server.name}
                </span>
                <small>{server.ip}</small>
              </button>
              {isSelected && (
                <IconButton
                  icon="icons-trash"
                  label={formatMessage({ id: 'common-delete' })}
                  onClick={() => askToDelete([server.serverId])}
                />
              )}
            </li>
          );
        })}
      </ul>
      {doomed && (
        <ActionDialog
          titleId="media-panel-media-title"
          okId="common-action-yes"
          cancelId="common-action-no"
          isDangerous
          act={() => deleteMideas(doomed.serverId)}
          onClose={() => askToDelete(undefined)}
        >
          <p>{formatMessage({ id: 'media-delete-confirm-tips' })}</p>
          <p>
            <b>{doomed.name}</b> {doomed.ip}
          </p>
        </ActionDialog>
      )}
    </div>
  );
}
