/*
 * Builds the Checklists menu: direct links to checklists, cases and forms, with reports and set-up
 * pages in subgroups.
 */
import { checklists, group } from '../menu-items'

/**
 * A screen code does not identify one entry. All three reports share SCN_CHCK_REPORTS, and three
 * links to different addresses share SCN_CHCK_MY_CHECKLIST.
 */
export const checklistMenu = group('Checklists', [
  checklists('Checklists', '/MainChecklist', 'SCN_CHCK_MY_CHECKLIST'),
  checklists('Cases', '/case_instances', 'SCN_CHCK_CASE_BASED'),
  checklists('Forms', '/form_maintenance', 'SCN_CHCK_FORMS'),
  group('Reports', [
    checklists('Form answers', '/showlist_all_report', 'SCN_CHCK_REPORTS'),
    checklists('Task scores', '/task_score_report', 'SCN_CHCK_REPORTS'),
    checklists('Task performance', '/task_performance_report', 'SCN_CHCK_REPORTS'),
  ]),
  group('Set-up', [
    checklists('Processes', '/process_mstr', 'SCN_PROCESS'),
    checklists('Checklists by type', '/master_checklist/by_type', 'SCN_CHCK_MY_CHECKLIST'),
    checklists('Checklists and their tasks', '/master_checklist', 'SCN_CHCK_MY_CHECKLIST'),
    checklists('Cases by day number', '/case_instances_by_day', 'SCN_CHCK_CASE_BASED'),
  ]),
])
