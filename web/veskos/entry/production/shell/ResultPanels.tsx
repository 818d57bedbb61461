import { Trash2 } from 'lucide-react';
import { type ReactNode, useContext, useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { PanelRadio } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { cfg } from '../../../foundation/config/runtimeConfig';
import { colon } from '../../../foundation/messages/colon';
import { IconButton } from '../../../foundation/ui/IconButton';
import { hasVerdict, isTestItemPassed, useBenchSession } from '../runner/benchSession';
import { describeResults } from '../runner/describeResults';
import {
  formatProductionLogLines,
  ProductionLogContext,
  ProductionLogType,
  ProductionMessageType,
  writeProductionLog,
} from '../runner/productionLog';
import { useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { useTestStatistics } from '../runner/testStatistics';
import { uploadResults } from './factorySystem';

/** What came of the tests: the statistics of the station and the log. */
export const ResultPanels = ({ sn, children }: { sn: string; children?: ReactNode }) => (
  <>
    <StatisticsPanel />
    {children}
    <ResultUpload sn={sn} />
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
        <IconButton
          icon={Trash2}
          label={format({ id: 'production-clear' })}
          disabled={productionLog.length === 0}
          onClick={() => askToClear(true)}
        />
      </div>
      {records.length === 0 ? (
        <p className="no-rows">{format({ id: 'production-log-empty' })}</p>
      ) : (
        <Virtuoso
          className="log-lines"
          data={records}
          followOutput
          // The list may be this far behind its end and still follow it: a set-up writes many lines at once.
          atBottomThreshold={500}
          initialTopMostItemIndex={{ index: 'LAST', align: 'end' }}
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

/** Hands the results in to the factory's system. They stay here when that does not work. */
function ResultUpload({ sn }: { sn: string }) {
  const format = useProductionText();
  const [isUploading, setUploading] = useState(false);
  const { isRunning } = useTestRun();
  const session = useBenchSession();
  const results = session.sn === sn ? session.results : [];
  const hasFailed = results.some((entry) => hasVerdict(entry) && !isTestItemPassed(entry));
  const isHandedIn = session.sn === sn && session.handIn === 'done';
  const summary = isHandedIn ? format({ id: 'production-mes-upload-success' }) : describeResults(results);

  async function upload(): Promise<void> {
    setUploading(true);
    writeProductionLog(format({ id: 'production-mes-uploading' }));
    const { isDone, id, reason } = await uploadResults(sn);
    setUploading(false);
    // Another device may be under test by now.
    const outcome = reason ? `${format({ id })} (${reason})` : format({ id });
    const text = sn ? `${sn}${colon()}${outcome}` : outcome;
    toast[isDone ? 'success' : 'error'](text);
    writeProductionLog(text, { msgType: isDone ? ProductionMessageType.passed : ProductionMessageType.failed });
  }

  return (
    <div className="panel-title result-upload">
      <span data-failed={hasFailed}>{sn && `${sn}${colon()}${summary}`}</span>
      <KitButton data-command="upload-results" loading={isUploading} disabled={isRunning} onClick={() => void upload()}>
        {format({ id: isUploading ? 'production-mes-uploading' : 'production-upload-mes' })}
      </KitButton>
    </div>
  );
}
