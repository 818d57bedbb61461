import { Alert } from 'antd';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useLayerPresetStore } from '../../layers/presets/layerPresetStore';

/** Says why a layer preset was not applied. It stays, on every tab, until the operator has acknowledged it. */
export function ApplyFailureNotice() {
  const formatMessage = useFormatMessage();
  const fail = useLayerPresetStore((state) => state.fail);
  if (!fail) return null;
  return (
    <Alert
      className="apply-failure"
      type="error"
      title={
        <>
          {formatMessage({ id: 'layer-preset-apply-failed' }, { name: fail.presetName })}
          <ul>
            {fail.reasons.map((reason) => (
              <li key={reason}>{reason}</li>
            ))}
          </ul>
        </>
      }
      action={
        <KitButton size="small" onClick={() => useLayerPresetStore.setState({ fail: undefined })}>
          {formatMessage({ id: 'common-action-confirm' })}
        </KitButton>
      }
    />
  );
}
