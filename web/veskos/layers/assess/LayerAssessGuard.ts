import { AssessResultCode } from '../../foundation/enums/deviceData';
import { businessLogger } from '../../foundation/logging/logger';
import { type AssessRequest, type AssessResult, makeAssessFailure, validateAssessRequest } from './assessResult';

/** The entry of every layer assessment. It refuses a malformed request, which a plug-in might take for "all fits". */
export class LayerAssessGuard {
  constructor(private readonly runtime: { runLayerAssess(request: AssessRequest): Promise<AssessResult> }) {}

  async assess(request: AssessRequest): Promise<AssessResult> {
    const check = validateAssessRequest(request);
    if (check.valid) return this.runtime.runLayerAssess(request);
    if (request?.isFinalInteractionAssess) {
      businessLogger.error('[资源评估插件][LayerAssess] 入参错误', { reason: check.reason, sn: request.sn });
    }
    return makeAssessFailure(AssessResultCode.invalidParam, check.reason);
  }
}
