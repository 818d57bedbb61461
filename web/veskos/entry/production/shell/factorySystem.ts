import { postFactoryLogin, postFactoryResults } from '../../../api/endpoints/factorySystem';
import { cfg } from '../../../foundation/config/runtimeConfig';
import { logger } from '../../../foundation/logging/logger';
import type { MessageId } from '../../../foundation/messages/lookup';
import {
  beginHandIn,
  hasVerdict,
  isTestItemPassed,
  listUntested,
  noteHandIn,
  useBenchSession,
} from '../runner/benchSession';
import type { FactoryLogin } from './operator';

/**
 * Signs an operator in. Gives the text of what went wrong. A factory without such a system has nothing to check the
 * operator by.
 */
export async function signIn(login: FactoryLogin): Promise<MessageId | undefined> {
  if (!cfg.factorySystemURL) return undefined;
  const answer = await postFactoryLogin(login);
  if (answer.outcome === 'accepted') return undefined;
  logger.warn('[production] the factory system has not signed the operator in', answer);
  return answer.outcome === 'refused' ? 'production-login-fail-retry' : 'production-get-account-fail';
}

let isUploading = false;

/** What an upload comes to: the text for the operator, and the factory's reason for a refusal. */
export interface UploadOutcome {
  isDone: boolean;
  id: MessageId;
  reason?: string;
}

/**
 * Hands in what was tested in this session, under the name of the operator who has tested it. With `isWhole` the factory
 * knows whether tests are missing. What it does not take stays on this computer.
 */
export async function uploadResults(sn: string): Promise<UploadOutcome> {
  if (isUploading) return { isDone: false, id: 'production-mom-uploading' };
  const { sn: benchSn, operator, results, handIn } = useBenchSession.getState();
  const tested = results.filter(hasVerdict);
  if (!sn || sn !== benchSn || tested.length === 0) return { isDone: false, id: 'production-mom-info-empty' };
  // A second click would report the device twice.
  if (handIn === 'done') return { isDone: true, id: 'production-mes-upload-success' };
  if (!cfg.factorySystemURL) return { isDone: false, id: 'production-mes-upload-fail', reason: 'app.factorySystemURL' };
  isUploading = true;
  const session = await beginHandIn();
  const testResults = tested.map(({ wayOf, ...entry }) => ({ ...entry, isPassed: isTestItemPassed(entry) }));
  const isWhole = listUntested(results).length === 0;
  const answer = await postFactoryResults({ sn, operator, isWhole, testResults });
  isUploading = false;
  await noteHandIn(session, answer.outcome === 'accepted' ? 'done' : 'failed');
  if (answer.outcome === 'accepted') return { isDone: true, id: 'production-mes-upload-success' };
  logger.warn('[production] the results were not handed in', answer);
  return {
    isDone: false,
    id: answer.outcome === 'refused' ? 'production-mes-upload-fail' : 'production-mom-upload-failed',
    reason: answer.reason,
  };
}
