import { Dropdown, Spin } from 'antd';
import { Image as ImageIcon } from 'lucide-react';
import { useRef, useState } from 'react';
import { useStore } from 'zustand';
import { OpaqueColorPicker, readColor, toHex } from '../../../kit/controls/colorPicker';
import { KitIcon } from '../../../kit/controls/iconFont';
import { KitInput } from '../../../kit/controls/textInputs';
import { FoldingSection } from '../../../kit/form/SettingSection';
import type { KeyButton, KeyStyle } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isPageKeyMode } from '../keys/definitions';
import { useKeyPictureUrl } from '../keys/keyPictures';
import { relocateResourcePath } from '../keys/keyStyles';
import { CustomConfigStore } from '../stores/customConfigStore';
import { changeDraft } from './editorActions';
import { onImportImage } from './importKeyPicture';
import { getStyles, updateStyles } from './keyStyle';
import './keyStyleBlock.css';

interface KeyStyleBlockProps {
  button: KeyButton;
  disabled?: boolean;
}

/** The fields for the look of a key: its title, and a colour or a picture behind it. */
export function KeyStyleBlock({ button, disabled = false }: KeyStyleBlockProps) {
  const formatMessage = useFormatMessage();
  const draftConfig = useStore(CustomConfigStore, (state) => state.draftConfig);
  const { title = '', backgroundColor } = getStyles(draftConfig, button);
  const change = (style: KeyStyle) => changeDraft((config) => updateStyles(config, button, style));
  const colour = readColor(backgroundColor);

  return (
    <FoldingSection titleId="common-style">
      <div className="fenn-field-row" data-kind="text">
        <span className="fenn-field-label">{formatMessage({ id: 'common-style-title' })}</span>
        <KitInput
          size="small"
          aria-label={formatMessage({ id: 'common-style-title' })}
          placeholder={formatMessage({ id: 'common-input-hint' })}
          // A key that turns pages has no title of its own: it shows the number of the page.
          disabled={disabled || isPageKeyMode(button.keyMode)}
          value={title}
          onChange={({ target }) => change({ title: target.value })}
        />
      </div>
      <div className="key-background">
        <span className="fenn-field-label">{formatMessage({ id: 'common-style-background' })}</span>
        <figure>
          <OpaqueColorPicker
            aria-label={formatMessage({ id: 'common-style-background-color' })}
            value={colour && { R: colour.r, G: colour.g, B: colour.b }}
            disabled={disabled}
            onChange={({ R, G, B }) => change({ backgroundColor: toHex({ r: R, g: G, b: B, a: 1 }) })}
          >
            <button
              type="button"
              className="key-background-box"
              aria-label={formatMessage({ id: 'common-style-background-color' })}
              disabled={disabled}
              style={{ background: backgroundColor }}
            >
              {!colour && <KitIcon type="icons-add" />}
            </button>
          </OpaqueColorPicker>
          <figcaption>{formatMessage({ id: 'common-style-background-color' })}</figcaption>
        </figure>
        <figure>
          <PictureBox button={button} disabled={disabled} />
          <figcaption>{formatMessage({ id: 'picture-prefix' })}</figcaption>
        </figure>
      </div>
    </FoldingSection>
  );
}

function PictureBox({ button, disabled }: Required<KeyStyleBlockProps>) {
  const formatMessage = useFormatMessage();
  const draftConfig = useStore(CustomConfigStore, (state) => state.draftConfig);
  const [isBusy, setBusy] = useState(false);
  const [isOpen, setOpen] = useState(false);
  const boxRef = useRef<HTMLButtonElement>(null);
  const { backgroundImage } = getStyles(draftConfig, button);
  const { configID, resourceDir } = draftConfig ?? {};
  const url = useKeyPictureUrl(isBusy ? undefined : relocateResourcePath(backgroundImage, resourceDir));

  const choose = (picture: string) =>
    changeDraft((config) => updateStyles(config, button, { backgroundImage: picture }));
  async function upload(): Promise<void> {
    if (configID !== undefined) await onImportImage(configID, choose, setBusy);
  }

  return (
    <Dropdown
      trigger={['hover', 'click']}
      disabled={disabled || isBusy}
      open={isOpen}
      onOpenChange={(next, { source }) => {
        const isAtBox = (state: string) => boxRef.current?.matches(state) === true;
        // A pointer that rests on the menu must not open it again when the dialog for the file has closed.
        if (next) setOpen(isOpen || isAtBox(':hover, :focus'));
        // A mouse has opened the menu before it clicks, and the click must not close it again.
        else setOpen(source === 'trigger' && isAtBox(':hover'));
      }}
      menu={{
        items: [
          { key: 'none', label: formatMessage({ id: 'layer-attr-none' }), onClick: () => choose('') },
          { key: 'upload', label: formatMessage({ id: 'upload-key-img' }), onClick: () => void upload() },
        ],
      }}
    >
      <button
        ref={boxRef}
        type="button"
        className="key-background-box"
        aria-label={formatMessage({ id: 'picture-prefix' })}
        aria-busy={isBusy}
        disabled={disabled}
      >
        {isBusy && <Spin size="small" />}
        {url && <img src={url} alt="" />}
        {!isBusy && !url && <ImageIcon size={20} aria-hidden />}
      </button>
    </Dropdown>
  );
}
