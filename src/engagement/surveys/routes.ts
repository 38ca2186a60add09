/*
 * Defines the addresses of the survey pages and the right that each one asks for. Pages load their
 * components on demand. Pages for answering carry `isnoadmintoshow` instead of a page code and
 * type, and the two at the end take everything they need from the query of the link.
 */
import type { RouteRecordRaw } from 'vue-router'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'

/**
 * Adding, editing and viewing are separate types under one page code. Publishing shares the type
 * of editing, while the preview and the results share that of the list.
 */
const surveys = (page_type: RightName) => ({ page_code: 'SCN_SURVEY', page_type })

/** Defines a page that the link in an email opens, with or without an account. */
const byLink = (name: string) =>
  ({
    path: `/${name}`,
    name,
    // Both links open the same component, so only the route name tells them apart.
    component: () => import('./answering/LinkedAnswerPage.vue'),
    meta: { isnoadmintoshow: true },
    // A parameter that is absent from the link becomes an empty string, so the page gets strings
    // and not undefined.
    props: ({ query }) => ({
      survey: String(query.survey_id ?? ''),
      link: { link_code: String(query.link_code ?? ''), sub_domain: String(query.sub_domain ?? '') },
    }),
  }) satisfies RouteRecordRaw as ScreenRoute

export const surveyRoutes: ScreenRoute[] = [
  screen('/survey', 'survey_landing', () => import('./landing/SurveyLanding.vue'), surveys('landing')),
  screen('/survey/add', 'survey_add', () => import('./SurveyAdd.vue'), surveys('add_screen')),
  screen('/survey/edit/:id', 'survey_edit', () => import('./SurveyEdit.vue'), surveys('edit_screen'), true),
  screen(
    '/survey/publish/:id',
    'survey_publish_page',
    () => import('./publish/PublishPage.vue'),
    surveys('edit_screen'),
    true,
  ),
  screen(
    '/survey/questions/add/:id/:type',
    'survey_questions_add',
    () => import('./editor/QuestionsAdd.vue'),
    surveys('add_screen'),
    true,
  ),
  screen(
    '/survey/questions/edit/:id/:type',
    'survey_question_edit',
    () => import('./editor/QuestionEdit.vue'),
    surveys('edit_screen'),
    true,
  ),
  screen(
    '/survey/answer/:id',
    'survey_answer_page',
    () => import('./answering/AnswerPage.vue'),
    { isnoadmintoshow: true },
    true,
  ),
  screen(
    '/survey/answer_preview/:id',
    'survey_answer_preview',
    () => import('./answering/AnswerPreview.vue'),
    surveys('landing'),
    true,
  ),
  screen(
    '/survey/results/:id',
    'survey_results',
    () => import('./reports/SurveyResults.vue'),
    surveys('landing'),
    true,
  ),
  screen('/survey/reports', 'survey_reports', () => import('./reports/SurveyReports.vue'), {
    page_code: 'SCN_SURVEY_REPORTS',
    page_type: 'landing',
  }),
  byLink('survey_answer_employee_result'),
  byLink('survey_answer_customer_result'),
]
