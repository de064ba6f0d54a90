import { Saved } from '../samples/saved.ts';
import { createAddresses } from './addresses.ts';
import { createApplications } from './applications.ts';
import { createDispatches } from './dispatches.ts';
import { createDocuments } from './documents.ts';
import { createFiles } from './files.ts';
import { createInspections } from './inspections.ts';
import { createLocations } from './locations.ts';
import { createMoves } from './moves.ts';
import { createNegotiations } from './negotiations.ts';
import { createOrders } from './orders.ts';
import { createCounts } from './counts.ts';
import { createCustomers, createSuppliers } from './partners.ts';
import { createPackages } from './packages.ts';
import { createProductionChecks } from './production-checks.ts';
import { createProducts } from './products.ts';
import { createProjects } from './projects.ts';
import { Random } from './random.ts';
import { createRequests } from './requests.ts';
import { createSales } from './sales.ts';
import { createReplies, replyTemplates } from './replies.ts';
import { createDepartments, createStaff, type Employee } from './staff.ts';
import { createStock } from './stock.ts';
import { createTalks } from './talks.ts';
import { createReceivables } from './receivables.ts';
import { createReceipts } from './receipts.ts';
import { createWarehouses } from './warehouses.ts';
import { createWorkOrders } from './work-orders.ts';

export type Company = ReturnType<typeof createCompany>;

/** Each subject draws random numbers of its own, so that one record more changes only its subject. */
const subjects = () => ({
  staff: new Random(20_240_607),
  suppliers: new Random(892_688_465),
  customers: new Random(3_254_267_251),
  orders: new Random(2_433_938_787),
  moves: new Random(2_060_870_675),
  dispatches: new Random(2_414_212_657),
  applications: new Random(2_463_001_254),
  sales: new Random(1_575_400_796),
  arrivals: new Random(145_965_562),
});

/** A trading and manufacturing company with half a year of business, the same at every start. */
export function createCompany() {
  const random = subjects();
  let lastId = 0;
  const nextId = () => ++lastId;

  const products = createProducts();
  const departments = createDepartments();
  const staff = createStaff(departments, random.staff);
  const team = (title: string) => {
    const department = departments.find((one) => one.title === title)!;
    return staff.filter(
      (one) => one.department === department || department.departments.includes(one.department),
    );
  };
  const buyers = team('采购部');
  const sellers = team('销售部');
  const warehouses = createWarehouses(team('仓储部'));
  const locations = createLocations(warehouses);
  const suppliers = createSuppliers(buyers, random.suppliers);
  const customers = createCustomers(sellers, random.customers);
  const orders = createOrders(300, { products, suppliers, buyers, warehouses, nextId }, random.orders);
  const moves = createMoves(46, { warehouses, products, staff: team('仓储部') }, random.moves);
  const dispatches = createDispatches(
    'CK',
    9,
    { customers, products, warehouses, nextId },
    random.dispatches,
  );
  const applications = createApplications(6, { products, warehouses, nextId }, random.applications);
  const files = createFiles();
  const managers = staff.filter(({ post }) => post.endsWith('经理'));
  const sales = createSales({ customers, products, sellers, engineers: team('技术部') }, random.sales);
  const arrivals = createDispatches(
    'RK',
    5,
    { customers: suppliers, products, warehouses, nextId },
    random.arrivals,
  );

  const workOrders = createWorkOrders(products);
  const packages = createPackages({ applications, dispatches }, nextId);
  const receipts = createReceipts(orders);

  return {
    title: '远岫精工制造有限公司',
    products,
    departments,
    staff,
    /** Who is logged in. */
    user: buyers[0] as Employee,
    /** Who may approve an order. */
    managers,
    buyers,
    receipts,
    requests: createRequests({ products, askers: team('技术部'), reviewer: managers[0]!, nextId }),
    warehouses,
    locations,
    suppliers,
    customers,
    negotiations: createNegotiations(customers, sellers),
    sales,
    receivables: createReceivables(sales.contracts),
    /** With customers. */
    talks: createTalks(customers),
    orders,
    replies: createReplies(orders),
    replyTemplates: [...replyTemplates],
    projects: createProjects(team('技术部')),
    moves,
    /** Of warehouses. */
    counts: createCounts(8, { warehouses, products, staff: team('仓储部') }),
    /** Of goods that suppliers have brought. */
    inspections: createInspections(receipts, buyers[0]!, managers[0]!),
    files,
    documents: createDocuments(staff, departments, buyers[0]!),
    samples: new Saved(files, staff, warehouses, moves, locations),
    dispatches,
    workOrders,
    productionChecks: createProductionChecks(workOrders, buyers[0] as Employee),
    /** Goods that suppliers bring. */
    arrivals,
    /** Goods that are to come in. */
    applications,
    packages,
    stock: createStock(products, warehouses),
    addresses: createAddresses(nextId),
    /** What the list of the stock shows beside what is there. */
    stockOptions: new Set<string>(),
    nextId,
  };
}
