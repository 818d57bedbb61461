import { postFactoryLogin, postFactoryResults } from '../../../api/endpoints/factorySystem';
import { cfg } from '../../../foundation/config/runtimeConfig';
import { logger } from '../../../foundation/logging/logger';
import type { MessageId } from '../../../foundation/messages/lookup';
import { getTestResults, isTestItemPassed } from '../runner/testResults';
import { type FactoryLogin, operatorAtom } from './operator';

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

/** Hands in the results of a device. They stay on this computer whatever comes of it. */
export async function uploadResults(sn: string): Promise<UploadOutcome> {
  if (isUploading) return { isDone: false, id: 'production-mom-uploading' };
  const tested = getTestResults(sn).filter(({ testStatus }) => testStatus !== undefined);
  if (!sn || tested.length === 0) return { isDone: false, id: 'production-mom-info-empty' };
  if (!cfg.factorySystemURL) return { isDone: false, id: 'production-mes-upload-fail', reason: 'app.factorySystemURL' };

  isUploading = true;
  const testResults = tested.map((entry) => ({ ...entry, isPassed: isTestItemPassed(entry) }));
  const answer = await postFactoryResults({ sn, operator: operatorAtom.get(), testResults });
  isUploading = false;
  if (answer.outcome === 'accepted') return { isDone: true, id: 'production-mes-upload-success' };
  logger.warn('[production] the results were not handed in', answer);
  return {
    isDone: false,
    id: answer.outcome === 'refused' ? 'production-mes-upload-fail' : 'production-mom-upload-failed',
    reason: answer.reason,
  };
}
