import { Alert } from 'antd';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { useFormatMessage } from './PageLanguage';

interface RetryAlertProps {
  title: string;
  description?: string;
  onRetry(): void;
}

/** The notice above a view, or a part of one, that could not be read. It lets the operator try again. */
export function RetryAlert({ title, description, onRetry }: RetryAlertProps) {
  const formatMessage = useFormatMessage();
  return (
    <Alert
      type="error"
      showIcon
      title={title}
      description={description}
      action={
        <KitButton size="small" onClick={onRetry}>
          {formatMessage({ id: 'cabinet-get-setting-err-retry' })}
        </KitButton>
      }
    />
  );
}
