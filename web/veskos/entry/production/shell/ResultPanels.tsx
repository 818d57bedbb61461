import { type ReactNode, useContext, useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { PanelRadio } from '../../../../kit/controls/smallControls';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { cfg } from '../../../foundation/config/runtimeConfig';
import {
  formatProductionLogLines,
  ProductionLogContext,
  ProductionLogType,
  ProductionMessageType,
} from '../runner/productionLog';
import { useProductionText } from '../runner/productionText';
import { useTestStatistics } from '../runner/testStatistics';

/** What came of the tests: the statistics of the station and the log. */
export const ResultPanels = ({ children }: { sn: string; children?: ReactNode }) => (
  <>
    <StatisticsPanel />
    {children}
    <LogPanel />
  </>
);

function StatisticsPanel() {
  const format = useProductionText();
  const { total, failed, durationMs, cableUses } = useTestStatistics();
  const percent = total > 0 ? `${(((total - failed) / total) * 100).toFixed(1)} %` : '–';
  const beat = total > 0 ? `${(durationMs / total / 1000).toFixed(1)} s` : '–';
  const facts = [
    ['production-statistics-totalTests', total],
    ['production-statistics-failedTests', failed],
    ['production-statistics-passRate', percent],
    ['production-statistics-testBeat', beat],
    ['production-statistics-cableUsage', cableUses],
    ['production-statistics-softwareVersion', cfg.version],
  ] as const;
  return (
    <dl className="test-statistics">
      {facts.map(([id, value]) => (
        <div key={id} data-fact={id}>
          <dt>{format({ id })}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}

const LOG_TYPES = [ProductionLogType.operation, ProductionLogType.device] as const;

const KINDS = { [ProductionMessageType.passed]: 'passed', [ProductionMessageType.failed]: 'failed' } as const;

function LogPanel() {
  const format = useProductionText();
  const { productionLog = [], setProductionLog } = useContext(ProductionLogContext);
  const [logType, setLogType] = useState(ProductionLogType.operation);
  const [isClearing, askToClear] = useState(false);
  const records = productionLog.filter((record) => record.logType === logType);
  return (
    <section className="production-log">
      <div className="panel-title">
        <PanelRadio
          tabArray={['production-run-log-title', 'production-device-log']}
          clickedIndex={LOG_TYPES.indexOf(logType)}
          onClick={(index) => setLogType(LOG_TYPES[index] ?? ProductionLogType.operation)}
        />
        <KitButton size="small" disabled={productionLog.length === 0} onClick={() => askToClear(true)}>
          {format({ id: 'production-clear' })}
        </KitButton>
      </div>
      {records.length === 0 ? (
        <p className="no-rows">{format({ id: 'production-log-empty' })}</p>
      ) : (
        <Virtuoso
          className="log-lines"
          data={records}
          followOutput
          initialTopMostItemIndex={records.length - 1}
          itemContent={(_, record) => (
            <div className="log-line" data-kind={record.msgType && Reflect.get(KINDS, record.msgType)}>
              {formatProductionLogLines([record])[0]?.msg}
            </div>
          )}
        />
      )}
      {isClearing && (
        <ActionDialog
          titleId="production-clear"
          okId="common-action-yes"
          cancelId="common-action-no"
          act={async () => {
            setProductionLog(undefined);
            return undefined;
          }}
          onClose={() => askToClear(false)}
        >
          {format({ id: 'production-clear-log-confirm' })}
        </ActionDialog>
      )}
    </section>
  );
}
