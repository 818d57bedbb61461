import { Radio } from 'antd';
import { type ReactNode, useId, useState } from 'react';
import { InputIp } from '../../../../kit/controls/ipInput';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { SelectWithSuffix } from '../../../../kit/controls/smallControls';
import { KitInput } from '../../../../kit/controls/textInputs';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { PtzProtocolType } from '../../../foundation/enums/peripherals';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { PtzSignalRecord } from '../../../foundation/types/peripherals';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useTicks } from '../../../foundation/ui/useTicks';
import {
  type CameraFlaws,
  type CameraForm,
  findCameraFlaws,
  NEW_CAMERA,
  toCameraForm,
  withProtocol,
} from './cameraForm';
import { CAMERA_MAKERS, type CameraManufacturer, RTSP_URL_TEMPLATES } from './cameraMakers';
import { describeCameraRefusal, saveCamera } from './changeCameras';
import { PROTOCOL_NAMES } from './PtzCameraCard';
import { normalizeRtspAddress } from './rtspAddress';

interface PtzCameraDialogProps {
  /** The camera to change, or nothing for a new one. */
  camera?: PtzSignalRecord;
  cameras: readonly PtzSignalRecord[];
  onClose(): void;
}

const MAX_LETTERS = 64;
const LAST_PORT = 65535;

/** The dialog that adds a camera, or changes one. A refusal leaves what was typed. */
export function PtzCameraDialog({ camera, cameras, onClose }: PtzCameraDialogProps) {
  const formatMessage = useFormatMessage();
  const [form, setForm] = useState<CameraForm>(() => (camera ? toCameraForm(camera) : NEW_CAMERA));
  const [flaws, setFlaws] = useState<CameraFlaws>({});
  /** The camera to change, until it leaves the list. */
  const [remaining] = useTicks(
    cameras.map(({ signalId }) => signalId),
    camera && [camera.signalId],
  );
  const isVisca = form.protocolType === PtzProtocolType.Visca;

  function change(part: Partial<CameraForm>): void {
    setForm((old) => ({ ...old, ...part }));
    setFlaws((old) => Object.fromEntries(Object.entries(old).filter(([field]) => !(field in part))));
  }
  function review(): boolean {
    const found = findCameraFlaws(form, cameras);
    setFlaws(found);
    return Object.keys(found).length === 0;
  }

  async function save() {
    if (camera && !remaining?.length) return formatMessage({ id: 'screen-dialog-gone' }, { name: camera.name });
    return saveCamera(form, camera);
  }

  const text = (field: 'name' | 'account' | 'password', labelId: MessageId, submit: () => void) => (
    <FormRow labelId={labelId} flawId={flaws[field]}>
      {(label) => (
        <KitInput
          {...label}
          name={`camera-${field}`}
          autoFocus={field === 'name'}
          // A stored password cannot be shown.
          type={field === 'password' ? 'password' : 'text'}
          autoComplete="new-password"
          maxLength={MAX_LETTERS}
          placeholder={field === 'name' ? formatMessage({ id: 'ptz-signal-name-placeholder' }) : undefined}
          value={form[field]}
          onChange={({ target }) => change({ [field]: target.value })}
          onPressEnter={submit}
        />
      )}
    </FormRow>
  );
  const port = (field: 'port' | 'portStream') => (
    <FormRow labelId="ptz-signal-port" flawId={flaws[field]} hint={`(0~${LAST_PORT})`}>
      {(label) => (
        <KitInputNumber
          {...label}
          data-field={field}
          allowClear
          controls={false}
          min={0}
          max={LAST_PORT}
          value={form[field] ?? ''}
          onChange={(value) => change({ [field]: value === '' ? undefined : Number(value) })}
        />
      )}
    </FormRow>
  );

  return (
    <ActionDialog
      ignoresEscape
      widthPx={526}
      titleId={camera ? 'ptz-edit-signal' : 'ptz-create-signal'}
      okId="common-action-ok"
      review={review}
      act={save}
      explain={describeCameraRefusal}
      onClose={onClose}
    >
      {(submit) => (
        <div className="camera-form">
          {text('name', 'ptz-signal-name', submit)}
          <FormRow labelId="ptz-signal-type">
            {(label) => (
              <Radio.Group
                {...label}
                value={form.protocolType}
                options={[PtzProtocolType.ONVIF, PtzProtocolType.Visca].map((value) => ({
                  value,
                  label: PROTOCOL_NAMES[value],
                }))}
                onChange={({ target }) => change(withProtocol(form, target.value as PtzProtocolType))}
              />
            )}
          </FormRow>
          <FormRow labelId="ptz-signal-ip" flawId={flaws.ip}>
            {(label) => <InputIp {...label} value={form.ip} onChange={(ip) => ip !== form.ip && change({ ip })} />}
          </FormRow>
          {port('port')}
          {isVisca && (
            <>
              <FormRow labelId="ipc-firm">
                {(label) => (
                  <SelectWithSuffix<CameraManufacturer>
                    {...label}
                    // The stored maker may be one that is no longer offered, from an older console.
                    value={CAMERA_MAKERS.find(({ value }) => value === form.manufacturer)?.value}
                    options={CAMERA_MAKERS.map(({ value, labelId, name }) => ({
                      value,
                      label: labelId ? formatMessage({ id: labelId }) : name,
                    }))}
                    onChange={(manufacturer) =>
                      change({ manufacturer, addrStream: RTSP_URL_TEMPLATES[manufacturer] ?? form.addrStream })
                    }
                  />
                )}
              </FormRow>
              {port('portStream')}
              <FormRow labelId="stream-url">
                {(label) => (
                  <KitInput.TextArea
                    {...label}
                    autoSize={{ minRows: 2, maxRows: 4 }}
                    value={form.addrStream}
                    onChange={({ target }) => change({ addrStream: target.value })}
                    onBlur={({ target }) => change({ addrStream: normalizeRtspAddress(target.value) })}
                  />
                )}
              </FormRow>
            </>
          )}
          {text('account', 'ptz-signal-username', submit)}
          {text('password', 'ptz-signal-password', submit)}
        </div>
      )}
    </ActionDialog>
  );
}

interface FormRowProps {
  labelId: MessageId;
  flawId?: MessageId;
  hint?: string;
  /** Draws the control. `label` has its name and its fault. */
  children(label: { 'aria-labelledby': string; 'aria-describedby'?: string }): ReactNode;
}

function FormRow({ labelId, flawId, hint, children }: FormRowProps) {
  const formatMessage = useFormatMessage();
  const id = useId();
  return (
    <div className="form-row" data-invalid={flawId !== undefined}>
      <span id={id}>{formatMessage({ id: labelId })}</span>
      {children({ 'aria-labelledby': id, 'aria-describedby': flawId && `${id}flaw` })}
      {hint && <span className="quiet">{hint}</span>}
      {flawId && (
        <p id={`${id}flaw`} className="flaw" role="alert">
          {formatMessage({ id: flawId })}
        </p>
      )}
    </div>
  );
}
