import type { Calls } from '../engine/call'
import { adminCalls } from './admin/admin'
import { adoptionCalls } from './admin/adoption'
import { clientCalls } from './admin/clients'
import { libraryCalls } from './admin/library'
import { analyticsCalls } from './analytics/analytics'
import { productionCalls } from './analytics/production'
import { salesStockCalls } from './analytics/sales-stock'
import { customerCalls } from './engagement/customers'
import { engagementCalls } from './engagement/engagement'
import { surveyCalls } from './engagement/surveys'
import { visitCalls } from './engagement/visits'
import { walkinCalls } from './engagement/walkins'
import { approvalCalls } from './frame/approvals'
import { frameCalls } from './frame/frame'
import { lookupCalls } from './frame/lookups'
import { helpdeskCalls } from './helpdesk/helpdesk'
import { meetingCalls } from './helpdesk/meetings'
import { ticketPerformanceCalls } from './helpdesk/ticket-performance'
import { ticketReportCalls } from './helpdesk/ticket-reports'
import { ticketCalls } from './helpdesk/tickets'
import { inventoryCalls } from './inventory/inventory'
import { itemBatchCalls } from './inventory/item-batches'
import { itemCalls } from './inventory/items'
import { agreedLiftCalls } from './liftcare/agreed-lifts'
import { agreedTermCalls } from './liftcare/agreed-terms'
import { billCalls } from './liftcare/bills'
import { buildingCalls } from './liftcare/buildings'
import { contractEndCalls } from './liftcare/contract-ends'
import { contractPrintCalls } from './liftcare/contract-prints'
import { contractCalls } from './liftcare/contracts'
import { depositCalls } from './liftcare/deposits'
import { liftAttendanceCalls } from './liftcare/lift-attendance'
import { liftContractCalls } from './liftcare/lift-contracts'
import { liftCustomerCalls } from './liftcare/lift-customers'
import { liftMasterCalls } from './liftcare/lift-masters'
import { liftOutstandingCalls } from './liftcare/lift-outstanding'
import { liftRouteCalls } from './liftcare/lift-routes'
import { liftServiceCalls } from './liftcare/lift-service'
import { liftSpareCalls } from './liftcare/lift-spares'
import { liftTicketReadCalls } from './liftcare/lift-ticket-reads'
import { liftTicketWorkCalls } from './liftcare/lift-ticket-work'
import { liftTicketCalls } from './liftcare/lift-tickets'
import { liftCalls } from './liftcare/lifts'
import { materialFactCalls } from './liftcare/material-facts'
import { materialQuotationCalls } from './liftcare/material-quotations'
import { materialRequestCalls } from './liftcare/material-requests'
import { outstandingReportCalls } from './liftcare/outstanding-report'
import { quotationPrintCalls } from './liftcare/quotation-prints'
import { quotationCalls } from './liftcare/quotations'
import { receiptCalls } from './liftcare/receipts'
import { technicalChartCalls } from './liftcare/technical-charts'
import { technicianCalls } from './liftcare/technicians'
import { masterCalls } from './masters/masters'
import { employeeCalls } from './people/employees'
import { peopleCalls } from './people/people'
import { userCalls } from './people/users'
import { appraisalCalls } from './performance/appraisal'
import { incentiveReportCalls } from './performance/incentive-reports'
import { incentiveCalls } from './performance/incentives'
import { kpiCalls } from './performance/kpis'
import { payrollCalls } from './performance/payroll'
import { performanceCalls } from './performance/performance'
import { ratingCalls } from './performance/ratings'
import { scorecardCalls } from './performance/scorecard'
import { targetCalls } from './performance/targets'
import { planningCalls } from './planning/planning'
import { statementCalls } from './planning/statements'
import { assignedWorkCalls } from './tasks/assigned-work'
import { caseCalls } from './tasks/cases'
import { checklistCalls } from './tasks/checklists'
import { escalationCalls } from './tasks/escalation'
import { formCalls } from './tasks/forms'
import { myWorkCalls } from './tasks/my-work'
import { taskPerformanceCalls } from './tasks/task-performance'
import { taskReportCalls } from './tasks/task-reports'
import { taskScoreCalls } from './tasks/task-scores'

/** All calls, apart from the plain calls of the tables. */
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
  ...ratingCalls,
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
  ...payrollCalls,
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
  ...buildingCalls,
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
  ...materialRequestCalls,
  ...materialFactCalls,
  ...materialQuotationCalls,
  ...liftTicketReadCalls,
  ...liftTicketWorkCalls,
  ...liftAttendanceCalls,
  ...technicalChartCalls,
  ...lookupCalls,
}
