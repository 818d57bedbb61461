import { useState } from 'react';
import { KitCollapse } from '../../../kit/controls/buttonAndCollapse';
import { useMediaList } from '../../desk/media/mediaLists';
import { useServiceReading } from '../../device/hooks/useServiceReading';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SettingsPage } from '../settingsPage/SettingsPage';
import { KvmSettingsPanel } from './kvm/KvmSettingsPanel';
import { MediaCueWorkspace } from './media/MediaCueWorkspace';
import { MediaServerList } from './media/MediaServerList';
import { useServerSelection } from './media/useServerSelection';
import './peripherals.css';

type Section = 'media' | 'kvm';

/** The page for what is connected to the console: media servers with their programmes, and remote computers. */
export function ExternalSettingPage() {
  const formatMessage = useFormatMessage();
  const { getMedia } = useMediaList();
  const { readAgain, ...reading } = useServiceReading(getMedia);
  const select = useServerSelection();
  const [open, setOpen] = useState<Section | undefined>('media');
  const [shown, setShown] = useState<Section>('media');

  return (
    <SettingsPage titleId="common-nav-external-setting">
      <div className="peripherals">
        <KitCollapse
          accordion
          bordered={false}
          activeKey={open}
          onChange={([key]) => {
            setOpen(key as Section | undefined);
            // Folding the open section leaves its workspace in view.
            if (key) setShown(key as Section);
          }}
        >
          <KitCollapse.Panel
            key="media"
            header={formatMessage({ id: 'media-panel-media-title' })}
            extra={
              <IconButton
                icon="deviceList-refresh"
                size="small"
                label={formatMessage({ id: 'device-info-refresh-title' })}
                onClick={(event) => {
                  event.stopPropagation();
                  void readAgain();
                }}
              />
            }
          >
            <MediaServerList {...reading} onRetry={readAgain} onSelect={select} />
          </KitCollapse.Panel>
          <KitCollapse.Panel key="kvm" header={formatMessage({ id: 'media-panel-kvm-title' })}>
            {null}
          </KitCollapse.Panel>
        </KitCollapse>
        {shown === 'media' ? <MediaCueWorkspace /> : <KvmSettingsPanel />}
      </div>
    </SettingsPage>
  );
}
