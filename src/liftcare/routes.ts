import type { ScreenRoute } from '@/frame/routing/screen-route'
import { mastersRoutes } from '@/frame/masters/routes'
import { placeScreens } from '@/masters/places/screens'
import { approvalScreens } from './approvals/screens'
import { billingScreens } from './billing/screens'
import { contractScreens } from './contracts/screens'
import { ownScreens } from './masters/own-screens'
import { quotationScreens } from './quotations/screens'
import {
  partScreens,
  liftClassScreens,
  customerScreens,
  contractTypeScreens,
  paymentScreens,
  taxScreens,
  ticketScreens,
  termScreens,
  materialScreens,
} from './masters/screens'
import { materialPages } from './material/screens'
import { ticketPages } from './tickets/screens'
import { receiptScreens } from './receipts/screens'
import { ADD_OR_LOOK, screensOf } from './screens-of'

/** All routes of lift maintenance. */
export const routes: ScreenRoute[] = [
  ...screensOf('SCN_FMS_CUSTOMER', [
    ['/lift_customer', 'customer', 'landing', () => import('./customers/CustomerLanding.vue')],
    ['/lift_customer/add', 'customer_add', 'add_screen', () => import('./customers/CustomerAddPage.vue')],
    ['/customer_view/:id', 'customer_view', 'landing', () => import('./customers/CustomerPage.vue')],
  ]),
  ...screensOf('SCN_FMS_BUILDING', [
    ['/building', 'building', 'landing', () => import('./buildings/BuildingLanding.vue')],
    ['/building/add', 'buildingAdd', 'add_screen', () => import('./buildings/BuildingAdd.vue')],
    ['/building/edit/:id', 'buildingEdit', 'edit_screen', () => import('./buildings/BuildingEdit.vue')],
    ['/building/view/:id', 'buildingView', 'landing', () => import('./buildings/BuildingView.vue')],
  ]),
  ...screensOf('SCN_FMS_LIFT', [
    ['/lift', 'lift', 'landing', () => import('./lifts/LiftLanding.vue')],
    ['/lift_add', 'lift_add', ADD_OR_LOOK, () => import('./lifts/LiftAddPage.vue')],
    ['/lift_edit/:id', 'lift_edit', 'landing', () => import('./lifts/LiftEditPage.vue')],
    ['/lift_transfer/:id', 'lift_transfer', 'landing', () => import('./lifts/LiftTransferPage.vue')],
    ['/lift_view/:id', 'lift_view', 'landing', () => import('./lifts/LiftViewPage.vue')],
    ['/lift_copy/:id', 'lift_copy', 'landing', () => import('./lifts/LiftEditPage.vue')],
  ]),
  ...quotationScreens,
  ...contractScreens,
  ...receiptScreens,
  ...billingScreens,
  ...approvalScreens,
  ...ticketPages,
  ...materialPages,
  ...mastersRoutes(partScreens, async () => (await import('./masters/parts')).partMasters),
  ...mastersRoutes(liftClassScreens, async () => (await import('./masters/lift-classes')).liftClassMasters),
  ...mastersRoutes(customerScreens, async () => (await import('./masters/customers')).customerMasters),
  ...mastersRoutes(
    contractTypeScreens,
    async () => (await import('./masters/contract-types')).contractTypeMasters,
  ),
  ...mastersRoutes(paymentScreens, async () => (await import('./masters/payments')).paymentMasters),
  ...mastersRoutes(taxScreens, async () => (await import('./masters/taxes')).taxMasters),
  ...mastersRoutes(placeScreens, async () => (await import('@/masters/places/place-masters')).placeMasters),
  ...mastersRoutes(
    ticketScreens,
    async () => (await import('./masters/tickets/ticket-masters')).ticketMasters,
  ),
  ...mastersRoutes(termScreens, async () => (await import('./masters/terms/term-masters')).termMasters),
  ...mastersRoutes(
    materialScreens,
    async () => (await import('./masters/materials/material-masters')).materialMasters,
  ),
  ...ownScreens,
]
