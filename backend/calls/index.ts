import type { Calls } from '../engine/call'
import { adminCalls } from './admin'
import { agreedLiftCalls } from './agreed-lifts'
import { agreedTermCalls } from './agreed-terms'
import { adoptionCalls } from './adoption'
import { analyticsCalls } from './analytics'
import { appraisalCalls } from './appraisal'
import { approvalCalls } from './approvals'
import { assignedWorkCalls } from './assigned-work'
import { billCalls } from './bills'
import { caseCalls } from './cases'
import { checklistCalls } from './checklists'
import { clientCalls } from './clients'
import { contractCalls } from './contracts'
import { contractEndCalls } from './contract-ends'
import { contractPrintCalls } from './contract-prints'
import { customerCalls } from './customers'
import { depositCalls } from './deposits'
import { employeeCalls } from './employees'
import { engagementCalls } from './engagement'
import { escalationCalls } from './escalation'
import { formCalls } from './forms'
import { frameCalls } from './frame'
import { helpdeskCalls } from './helpdesk'
import { incentiveCalls } from './incentives'
import { incentiveReportCalls } from './incentive-reports'
import { inventoryCalls } from './inventory'
import { itemBatchCalls } from './item-batches'
import { itemCalls } from './items'
import { kpiCalls } from './kpis'
import { liftCustomerCalls } from './lift-customers'
import { liftCalls } from './lifts'
import { liftAttendanceCalls } from './lift-attendance'
import { libraryCalls } from './library'
import { liftContractCalls } from './lift-contracts'
import { liftOutstandingCalls } from './lift-outstanding'
import { liftMaterialCalls } from './lift-material'
import { liftMasterCalls } from './lift-masters'
import { liftRouteCalls } from './lift-routes'
import { liftServiceCalls } from './lift-service'
import { liftSpareCalls } from './lift-spares'
import { liftTicketReadCalls } from './lift-ticket-reads'
import { liftTicketCalls } from './lift-tickets'
import { lookupCalls } from './lookups'
import { masterCalls } from './masters'
import { meetingCalls } from './meetings'
import { myWorkCalls } from './my-work'
import { outstandingReportCalls } from './outstanding-report'
import { peopleCalls } from './people'
import { performanceCalls } from './performance'
import { planningCalls } from './planning'
import { productionCalls } from './production'
import { quotationPrintCalls } from './quotation-prints'
import { quotationCalls } from './quotations'
import { receiptCalls } from './receipts'
import { salesStockCalls } from './sales-stock'
import { scorecardCalls } from './scorecard'
import { statementCalls } from './statements'
import { surveyCalls } from './surveys'
import { targetCalls } from './targets'
import { taskPerformanceCalls } from './task-performance'
import { taskReportCalls } from './task-reports'
import { taskScoreCalls } from './task-scores'
import { technicalChartCalls } from './technical-charts'
import { technicianCalls } from './technicians'
import { ticketPerformanceCalls } from './ticket-performance'
import { ticketReportCalls } from './ticket-reports'
import { ticketCalls } from './tickets'
import { userCalls } from './users'
import { visitCalls } from './visits'
import { walkinCalls } from './walkins'

/** Every answer that has an address of its own. */
export const calls: Calls = {
  ...frameCalls,
  ...approvalCalls,
  ...masterCalls,
  ...peopleCalls,
  ...employeeCalls,
  ...userCalls,
  ...technicianCalls,
  ...checklistCalls,
  ...assignedWorkCalls,
  ...myWorkCalls,
  ...escalationCalls,
  ...caseCalls,
  ...formCalls,
  ...taskReportCalls,
  ...taskPerformanceCalls,
  ...taskScoreCalls,
  ...helpdeskCalls,
  ...meetingCalls,
  ...ticketReportCalls,
  ...ticketCalls,
  ...engagementCalls,
  ...surveyCalls,
  ...customerCalls,
  ...visitCalls,
  ...walkinCalls,
  ...appraisalCalls,
  ...performanceCalls,
  ...kpiCalls,
  ...scorecardCalls,
  ...targetCalls,
  ...planningCalls,
  ...statementCalls,
  ...analyticsCalls,
  ...ticketPerformanceCalls,
  ...productionCalls,
  ...salesStockCalls,
  ...adminCalls,
  ...clientCalls,
  ...libraryCalls,
  ...adoptionCalls,
  ...incentiveCalls,
  ...incentiveReportCalls,
  ...inventoryCalls,
  ...itemCalls,
  ...itemBatchCalls,
  ...liftMasterCalls,
  ...liftRouteCalls,
  ...liftServiceCalls,
  ...liftSpareCalls,
  ...liftCustomerCalls,
  ...liftCalls,
  ...liftContractCalls,
  ...agreedLiftCalls,
  ...agreedTermCalls,
  ...quotationCalls,
  ...quotationPrintCalls,
  ...contractCalls,
  ...contractEndCalls,
  ...contractPrintCalls,
  ...liftOutstandingCalls,
  ...depositCalls,
  ...billCalls,
  ...receiptCalls,
  ...outstandingReportCalls,
  ...liftTicketCalls,
  ...liftMaterialCalls,
  ...liftTicketReadCalls,
  ...liftAttendanceCalls,
  ...technicalChartCalls,
  ...lookupCalls,
}
