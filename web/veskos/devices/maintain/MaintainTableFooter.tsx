import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** The totals under a table of the maintenance page. */
export function MaintainTableFooter({ allNum, selectedNum }: { allNum: number; selectedNum: number }) {
  const formatMessage = useFormatMessage();
  return (
    <footer className="maintain-table-footer">
      <span>{formatMessage({ id: 'box-maintain-all-data' }, { num: allNum })}</span>
      <span>{formatMessage({ id: 'box-maintain-select-data' }, { num: selectedNum })}</span>
    </footer>
  );
}
