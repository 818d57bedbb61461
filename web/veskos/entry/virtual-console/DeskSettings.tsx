import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { openChosenDesk } from '../../desk/files/chooseDesk';
import { DeskConfigPage } from '../../desk/files/DeskConfigPage';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { followDeskReports } from './followDeskReports';

/** The page on which desks are laid out, in the desk's window. */
export function DeskSettings() {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  useEffect(followDeskReports, []);
  useEffect(openChosenDesk, []);
  return (
    <DeskConfigPage
      wayBack={
        <KitButton className="way-back" onClick={() => void navigate('/keys')}>
          {formatMessage({ id: 'config-back-to-virtual' })}
        </KitButton>
      }
    />
  );
}
