import type { Calls } from '../engine/call'
import { adminCalls } from './admin/admin'
import { agreedLiftCalls } from './liftcare/agreed-lifts'
import { agreedTermCalls } from './liftcare/agreed-terms'
import { adoptionCalls } from './admin/adoption'
import { analyticsCalls } from './analytics/analytics'
import { appraisalCalls } from './performance/appraisal'
import { approvalCalls } from './frame/approvals'
import { assignedWorkCalls } from './tasks/assigned-work'
import { billCalls } from './liftcare/bills'
import { caseCalls } from './tasks/cases'
import { checklistCalls } from './tasks/checklists'
import { clientCalls } from './admin/clients'
import { contractCalls } from './liftcare/contracts'
import { contractEndCalls } from './liftcare/contract-ends'
import { contractPrintCalls } from './liftcare/contract-prints'
import { customerCalls } from './engagement/customers'
import { depositCalls } from './liftcare/deposits'
import { employeeCalls } from './people/employees'
import { engagementCalls } from './engagement/engagement'
import { escalationCalls } from './tasks/escalation'
import { formCalls } from './tasks/forms'
import { frameCalls } from './frame/frame'
import { helpdeskCalls } from './helpdesk/helpdesk'
import { incentiveCalls } from './performance/incentives'
import { incentiveReportCalls } from './performance/incentive-reports'
import { inventoryCalls } from './inventory/inventory'
import { itemBatchCalls } from './inventory/item-batches'
import { itemCalls } from './inventory/items'
import { kpiCalls } from './performance/kpis'
import { liftCustomerCalls } from './liftcare/lift-customers'
import { liftCalls } from './liftcare/lifts'
import { liftAttendanceCalls } from './liftcare/lift-attendance'
import { libraryCalls } from './admin/library'
import { liftContractCalls } from './liftcare/lift-contracts'
import { liftOutstandingCalls } from './liftcare/lift-outstanding'
import { liftMaterialCalls } from './liftcare/lift-material'
import { liftMasterCalls } from './liftcare/lift-masters'
import { liftRouteCalls } from './liftcare/lift-routes'
import { liftServiceCalls } from './liftcare/lift-service'
import { liftSpareCalls } from './liftcare/lift-spares'
import { liftTicketReadCalls } from './liftcare/lift-ticket-reads'
import { liftTicketCalls } from './liftcare/lift-tickets'
import { lookupCalls } from './frame/lookups'
import { masterCalls } from './masters/masters'
import { meetingCalls } from './helpdesk/meetings'
import { myWorkCalls } from './tasks/my-work'
import { outstandingReportCalls } from './liftcare/outstanding-report'
import { peopleCalls } from './people/people'
import { performanceCalls } from './performance/performance'
import { planningCalls } from './planning/planning'
import { productionCalls } from './analytics/production'
import { quotationPrintCalls } from './liftcare/quotation-prints'
import { quotationCalls } from './liftcare/quotations'
import { receiptCalls } from './liftcare/receipts'
import { salesStockCalls } from './analytics/sales-stock'
import { scorecardCalls } from './performance/scorecard'
import { statementCalls } from './planning/statements'
import { surveyCalls } from './engagement/surveys'
import { targetCalls } from './performance/targets'
import { taskPerformanceCalls } from './tasks/task-performance'
import { taskReportCalls } from './tasks/task-reports'
import { taskScoreCalls } from './tasks/task-scores'
import { technicalChartCalls } from './liftcare/technical-charts'
import { technicianCalls } from './liftcare/technicians'
import { ticketPerformanceCalls } from './helpdesk/ticket-performance'
import { ticketReportCalls } from './helpdesk/ticket-reports'
import { ticketCalls } from './helpdesk/tickets'
import { userCalls } from './people/users'
import { visitCalls } from './engagement/visits'
import { walkinCalls } from './engagement/walkins'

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
