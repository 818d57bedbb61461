import { Alert } from 'antd';
import { useEffect, useEffectEvent, useState } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { colon } from '../../foundation/messages/colon';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { noteRegion } from '../../layers/actions/layerRefs';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findNameFlaw } from '../list/changePresets';
import { isOwnSave } from '../list/notePreset';
import { findPreset, isSamePreset, presetsAtom } from '../list/presets';
import type { PresetForm } from '../save/presetCreateParams';
import { createPresetForm, findContentFlaw, listSavedRegions } from '../save/presetForm';
import { type PresetKey, type SaveTarget, savePreset } from '../save/savePreset';
import { PresetContentFields } from './PresetContentFields';
import { PresetNameField } from './PresetNameField';

const isUnread = (preset: AggregatedPreset | undefined) => preset?.sceneInfoList.some(({ detail }) => !detail) ?? false;

/**
 * The dialog in which a preset is saved, as a new one or over another. A key of the desk may change the target while it
 * is open.
 */
export function SavePresetDialog({ target, onClose }: { target: SaveTarget; onClose(): void }) {
  const formatMessage = useFormatMessage();
  const listed = useAtomValue(presetsAtom).find(({ serial }) => serial === target.serial);
  const [isSaving, setSaving] = useState(false);
  const [seen, setSeen] = useState({ serial: target.serial, asked: listed, isUnread: isUnread(listed) });
  const [wasTried, setTried] = useState(false);
  // The preset to overwrite may be deleted meanwhile. Then a new one is saved, as another preset may get the old serial.
  const asked = target.serial === seen.serial ? seen.asked : listed;
  // A try that has failed may have saved over it on some devices.
  const isMeant = (preset: typeof listed) => isSamePreset(asked, preset) || (preset && isOwnSave(preset));
  const old = isSaving || isMeant(listed) ? listed : undefined;
  const [proposed, setProposed] = useState(() => createPresetForm(old));
  const [chosen, setChosen] = useState<PresetForm>();
  const content = chosen ?? proposed;
  const [proposedName, setProposedName] = useState(proposed.name);
  const [typedName, setTypedName] = useState<string>();
  // The choice of layers has to follow what other consoles do meanwhile.
  useEditorStore(({ layerList }) => layerList);

  // A key may name another target, and what the old preset goes without may become known only now. What the operator has
  // chosen meanwhile stands.
  if (target.serial !== seen.serial || (old && seen.isUnread && !isUnread(old))) {
    setSeen({ serial: target.serial, asked, isUnread: isUnread(old) });
    setProposed(createPresetForm(old));
  }

  const name = typedName ?? old?.name ?? proposedName;
  // The name is not judged while the preset is being saved: it is listed before the last device has confirmed it, and
  // would clash with itself.
  const nameFlawId = isSaving ? undefined : findNameFlaw(name, old?.serial);
  // Another preset may have got the proposed name since, and a key of the desk would then save nothing. After a failed
  // try that may be this very preset, so the operator decides.
  if (nameFlawId && !old && !wasTried && typedName === undefined) setProposedName(createPresetForm(undefined).name);
  const contentFlawId = findContentFlaw(content);
  const flawId = nameFlawId ?? contentFlawId;

  async function save() {
    setSaving(true);
    const serial = isMeant(findPreset(target.serial)) ? target.serial : undefined;
    const failure = await savePreset({ ...content, name: name.trim() }, { ...target, serial });
    // Where nothing was sent, a preset of that name is the work of another console.
    if (typeof failure === 'object') setTried(true);
    if (failure) setSaving(false);
    return failure;
  }

  return (
    <ActionDialog
      titleId="preset-modal-title"
      okId={old ? 'preset-overwrite' : 'common-action-save'}
      isDangerous={Boolean(old)}
      widthPx={460}
      obstacle={flawId && formatMessage({ id: flawId })}
      act={save}
      onClose={onClose}
    >
      {(submit) => (
        <>
          {old && (
            <Alert type="warning" showIcon title={formatMessage({ id: 'preset-save-cover' }, { name: old.name })} />
          )}
          <PresetNameField
            value={name}
            flaw={nameFlawId && formatMessage({ id: nameFlawId })}
            onChange={setTypedName}
            onEnter={submit}
          />
          <PresetContentFields form={content} onChange={(fields) => setChosen({ ...content, ...fields })} />
          <NewLook key={`${content.sourceRegion} ${content.screens}`} form={content} />
          {contentFlawId && <span className="flaw">{formatMessage({ id: contentFlawId })}</span>}
          {target.key && <PressedKey deskKey={target.key} onPressed={submit} />}
        </>
      )}
    </ActionDialog>
  );
}

/**
 * Says that somebody has brought another look meanwhile, which is the one that will be saved. The dialog covers the picture
 * in which that would be seen.
 */
function NewLook({ form }: { form: PresetForm }) {
  const formatMessage = useFormatMessage();
  const [findEnds] = useState(() => listSavedRegions(form).map(noteRegion));
  useEditorStore(({ layerList }) => layerList);
  if (!findEnds.some((findEnd) => findEnd() === 'replaced')) return null;
  return <Alert type="warning" showIcon title={formatMessage({ id: 'preset-save-other-look' })} />;
}

/**
 * Names the free key of the desk on which the preset is to lie. Such a key overwrites nothing, so its press saves
 * without a question.
 */
function PressedKey({ deskKey, onPressed }: { deskKey: PresetKey; onPressed(): void }) {
  const formatMessage = useFormatMessage();
  const tellPress = useEffectEvent((_: PresetKey) => onPressed());
  useEffect(() => void tellPress(deskKey), [deskKey]);
  return (
    <p>
      {formatMessage({ id: 'preset-modal-binding' }) + colon()}
      <strong>{deskKey.keyPosition}</strong>
    </p>
  );
}
