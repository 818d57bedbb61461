/*
 * Lays out a settings page with two foldable sections, one for media servers and one for KVM, and
 * a single workspace that belongs to one of them. Two states steer it: one holds the open section,
 * the other the section whose workspace is drawn, and the second follows the first only when a
 * section opens. The reading of the media servers is shared: the list shows its state, the retry
 * and the refresh button call the same function, and the media workspace learns whether the
 * servers have been read.
 */
import { useState } from 'react';
import { KitCollapse } from '../../../kit/controls/buttonAndCollapse';
import { SectionTitle } from '../../../kit/form/SettingSection';
import { readMediaAgain } from '../../desk/media/mediaLists';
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
  // The function is taken out of the rest because the list takes it as onRetry, while the other
  // values are spread into its props as they are.
  const { readAgain, ...reading } = useServiceReading(readMediaAgain);
  const select = useServerSelection();
  // Undefined stands for both sections being folded.
  const [open, setOpen] = useState<Section | undefined>('media');
  const [shown, setShown] = useState<Section>('media');

  return (
    <SettingsPage titleId="common-nav-external-setting">
      <div className="peripherals">
        <KitCollapse
          bordered={false}
          activeKey={open ? [open] : []}
          onChange={(keys) => {
            // Only one section is open at a time.
            const key = keys.find((one) => one !== open) as Section | undefined;
            // With media open, the keys media and kvm give kvm here, and an empty list gives
            // undefined, which folds the section.
            setOpen(key);
            // Folding the open section leaves its workspace in view.
            if (key) setShown(key);
          }}
        >
          <KitCollapse.Panel
            key="media"
            collapsible="header"
            showArrow={false}
            header={
              <SectionTitle title={formatMessage({ id: 'media-panel-media-title' })} isFolded={open !== 'media'} />
            }
            extra={
              <IconButton
                icon="deviceList-refresh"
                size="small"
                label={formatMessage({ id: 'device-info-refresh-title' })}
                onClick={(event) => {
                  // The click ends here, so that no handler of the surrounding panel takes a
                  // refresh for a wish to fold.
                  event.stopPropagation();
                  void readAgain();
                }}
              />
            }
          >
            <MediaServerList {...reading} onRetry={readAgain} onSelect={select} />
          </KitCollapse.Panel>
          <KitCollapse.Panel
            key="kvm"
            collapsible="header"
            showArrow={false}
            header={<SectionTitle title={formatMessage({ id: 'media-panel-kvm-title' })} isFolded={open !== 'kvm'} />}
          >
            {null}
          </KitCollapse.Panel>
        </KitCollapse>
        {shown === 'media' ? <MediaCueWorkspace areServersRead={reading.isRead} /> : <KvmSettingsPanel />}
      </div>
    </SettingsPage>
  );
}
